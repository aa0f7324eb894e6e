#pragma once
// The pens and the papers as rows along the bottom edge of the screen, for pages whose left edge must stay free. They
// offer what the column of pens and the pile of papers do, without any sound.
//
//   auto pens = page->add<rows::ColorPicker>(ctx, colorist.brush(), sizeSlider);
//   auto papers = page->add<rows::MaterialPicker>(ctx);
//   papers->listen<rows::MaterialPicker::SetMaterial>([&](auto& event) { colorist.setMaterial(event.current); });

#include <vector>

#include "app/controls/slider.hpp"
#include "app/layout/layout_node.hpp"
#include "app/screens/editor/color/material_picker.hpp"
#include "app/screens/editor/color/pen_tools.hpp"

namespace app::rows {

/// The pens at the left, and a toolbar with the size slider at the right. Until a pen is tapped none is marked, and
/// only the slider acts on the brush.
class ColorPicker : public lib::PickerView {
 public:
  /// It stands at its place on the screen. The slider, on which more is larger, is moved into the toolbar and set to
  /// the middle.
  ColorPicker(lib::Context&, std::shared_ptr<BaseBrush>, std::shared_ptr<Slider>);

  // These slide the toolbar alone; the pens stay.
  void show();
  void hide();
  /// Returns the toolbar's button with the arrow. What it does is up to the page.
  engine::DisplayObject& hideBttn() const { return *toolbar_->getChild("hide-btn"); }
  /// Returns the colour of the current pen; the eraser's is white.
  PenColor getCurrentColor() const { return tools_.getCurrentColor(); }

 private:
  void onCellRender(int index) override;
  void choosePen(size_t pen);

  lib::Context& ctx_;
  PenTools tools_;
  const std::shared_ptr<Slider> slider_;
  std::shared_ptr<LayoutNode> toolbar_;
  std::vector<std::shared_ptr<engine::Group>> pens_;
  std::shared_ptr<engine::Image> mark_;
};

/// The papers across the whole screen, with a ring around the current one.
class MaterialPicker : public lib::PickerView {
 public:
  using SetMaterial = app::MaterialPicker::SetMaterial;

  /// It stands at its place on the screen, with the first paper current.
  explicit MaterialPicker(lib::Context&);

  void show();
  void hide();
  /// Returns the name of the current paper, such as "large/730".
  std::string getCurrent() const { return paperName(current_); }
  engine::Group& getFirstPaper() const { return *samples_.front(); }

 private:
  void onCellRender(int index) override;
  void choose(size_t paper);

  lib::Context& ctx_;
  double shownY_ = 0;
  std::vector<std::shared_ptr<engine::Group>> samples_;
  std::shared_ptr<engine::Image> mark_;
  size_t current_ = 0;
};

}  // namespace app::rows
