#pragma once
// A paged grid over the whole screen, with its page number below it and the sound of turning pages.

#include "lib/context.hpp"
#include "lib/ui/views/pager_slide_view.hpp"

namespace app::SliderView {

struct Options {
  int items = 0, row = 1, column = 1;
  std::optional<lib::PagerPaddings> paddings = {};  // none: 150 and 300 units inside the content area
  std::optional<int> pageNo = {};                   // to slide to
  engine::Color numberColor = {};
  /// Draws into the cell's group. The last page is filled up with cells whose ids lie beyond the items.
  std::function<void(engine::Group&, const lib::PagerSlideViewCell&)> cellRender;
};

/// Adds the grid and its page number to `parent`, in one group, and returns that group. The owner plays the sound.
std::shared_ptr<engine::Group> create(lib::Context& owner, engine::Group& parent, const Options&);

}  // namespace app::SliderView
