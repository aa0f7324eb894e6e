#pragma once
// The drawing tools along the left edge of the screen: the brush selector and the size slider at the top, and under
// them a scrolling column of pens, the eraser first. Whatever the child chooses is set on the given brush.

#include <vector>

#include "app/controls/slider.hpp"
#include "app/layout/layout_node.hpp"
#include "app/screens/editor/color/brush_preview.hpp"
#include "app/screens/editor/color/brush_selector.hpp"
#include "app/screens/editor/color/pen_tools.hpp"
#include "lib/controls/dragable_scroll_view.hpp"

namespace app {

class ColorPicker : public engine::Group {
 public:
  /// It stands at its place on the screen, and sets the brush to the pen `selected` and the first preset at middle
  /// size. `selected` is an index into `DrawConfig::colors()`, where 0 is the eraser.
  ColorPicker(lib::Context&, std::shared_ptr<BaseBrush>, size_t selected = 1);

  /// Returns the colour of the current pen; the eraser's is white.
  PenColor getCurrentColor() const { return tools_.getCurrentColor(); }
  /// Stacks the brush buttons, which reach far into the screen while they are spread out.
  void foldBrushes() { brushSelector_->shrink(); }

 private:
  void addPens(LayoutNode& layout);
  void addPen(engine::Group& column, size_t pen);
  void addBrushSelector(LayoutNode& layout);
  void addSlider(LayoutNode& layout);

  void choosePen(size_t pen);
  /// Sets pen, preset and size on the brush and shows them in the preview.
  void applyTools();

  lib::Context& ctx_;
  PenTools tools_;

  std::vector<std::shared_ptr<engine::Group>> pens_;
  std::shared_ptr<engine::Image> mark_;  // around the current pen
  std::shared_ptr<BrushSelector> brushSelector_;
  std::shared_ptr<Slider> slider_;
  std::shared_ptr<LayoutNode> bubble_;
  std::shared_ptr<BrushPreview> preview_;
};

}  // namespace app
