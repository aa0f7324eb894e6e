#pragma once
// A paged grid over the whole screen, with its page number below it and the sound of turning pages.

#include "lib/context.hpp"
#include "lib/controls/pager_slide_view.hpp"

namespace app::SliderView {

struct Options {
  int items = 0, row = 1, column = 1;
  /// By default the cells stay 150 units inside the content area at the sides, and 300 at the top and the bottom.
  std::optional<lib::PagerPaddings> paddings = {};
  /// The page to which the grid slides once it is built.
  std::optional<int> pageNo = {};
  engine::Color numberColor = {};
  /// Draws into the cell's group. The last page is filled up with cells whose ids lie beyond the items.
  std::function<void(engine::Group&, const lib::PagerSlideViewCell&)> cellRender;
};

/// Adds the grid and its page number to `parent`, in one group, and returns that group. The owner plays the sound.
std::shared_ptr<engine::Group> create(lib::Context& owner, engine::Group& parent, const Options&);

/// Returns the point midway between the last row of a rendered grid and the bottom of the screen.
engine::Point placeBelow(const lib::PagerSlideView&);

}  // namespace app::SliderView
