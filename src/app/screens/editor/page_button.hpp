#pragma once
// The round buttons of the colour page and the cut page.

#include <string>

#include "app/screens/editor/sliding.hpp"

namespace app {

/// How far the middle of a button stands from an edge of the screen, and how far it slides to be gone, in units.
inline constexpr double pageButtonMargin = 104, pageButtonWayOut = 220;

struct PageButton {
  std::string name;
  std::string image;     // a file in "assets/images/scene/draw/buttons/"
  engine::Point place;   // its middle on the screen while it is shown
  engine::Point wayOut;  // from there to its hidden position
  lib::Callback<> onRelease;
};

/// Adds the button on top of the page, at its hidden position. It plays the tap sound when it is pressed.
Sliding createButton(lib::Context&, engine::Group& page, const PageButton&);

}  // namespace app
