#pragma once
// The pile of paper samples along the left edge of the screen. A tap makes a sample the current paper, which sticks out
// of the pile. The colour page and the cut page have one each.
//
//   picker->listen<MaterialPicker::SetMaterial>([](auto& event) { sheet->changeMaterial(event.current); });

#include <string>
#include <vector>

#include "app/character/part_type.hpp"
#include "lib/context.hpp"
#include "lib/controls/picker_view.hpp"

namespace app {

/// Returns the name of a paper, such as "large/730". `paper` is an index into `DrawConfig::fillColors()`.
std::string paperName(size_t paper);
/// Adds a sample of a paper on a card, which is a picture of the folder "images/scene/draw".
std::shared_ptr<engine::Group> addPaperSample(engine::Group&, size_t paper, const std::string& card);

class MaterialPicker : public lib::PickerView {
 public:
  /// Another paper was chosen.
  struct SetMaterial {
    std::string current;
  };
  /// How far it reaches into the screen from the left edge, in units.
  static constexpr double reach = 210;

  /// It stands at its place on the screen, with the paper `selected` current, an index into
  /// `DrawConfig::fillColors()`.
  explicit MaterialPicker(lib::Context&, size_t selected = 0);

  /// Returns the name of the current paper.
  std::string getCurrent() const { return paperName(current_); }
  /// Returns the cell at the top of the pile.
  engine::Group& getFirstPaper() const { return *samples_.front()->parent(); }
  /// Marks every sample with the picture of the part that is being cut.
  void setIndicator(PartType);

 private:
  void onCellRender(int index) override;
  void choose(size_t paper);

  lib::Context& ctx_;
  std::vector<std::shared_ptr<engine::Group>> samples_;
  size_t current_;
};

}  // namespace app
