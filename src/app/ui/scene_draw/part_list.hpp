#pragma once
// The scrolling list of one tab of the picker bar: the scissors, then a cell for each part on offer.

#include <vector>

#include "app/ui/scene_draw/fresh_part.hpp"
#include "lib/ui/views/dragable_scroll_view.hpp"

namespace app {

class PartList : public lib::DragableScrollView {
 public:
  struct Options {
    engine::Size size;
    bool hasCutCell = false;
    lib::Callback<> onCut = {};
    /// A finger pulls a cell up. Returns the new part, at the origin of a group, or null.
    std::function<PartRef(const PartChoice&)> onNewItem = {};
    /// That part now lies over its cell, whose picture has the given size on the screen, and waits for the finger.
    lib::Callback<CharacterPart&, engine::TouchEvent&, engine::Size> onPulled = {};
  };
  PartList(const std::vector<PartChoice>&, Options);

 private:
  /// Returns the cell, which holds `picture` and stands to the right of the others.
  engine::Group& addCell(engine::Group& row, const std::string& name, std::shared_ptr<engine::DisplayObject> picture,
                         double gap);

  double nextX_ = 0;
  engine::Size pulledSize_;
};

}  // namespace app
