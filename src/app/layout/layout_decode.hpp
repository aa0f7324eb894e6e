#pragma once
// A layout document as data: the elements of a screen with their places, and the settings written into their names.
// art/README.md tells how one is written.

#include <string>
#include <vector>

#include "engine/json/json.hpp"
#include "lib/text/settings.hpp"

namespace app {

struct LayoutElement {
  std::string key;   // the name that it is found by
  std::string type;  // the file name of its picture, without the ending
  lib::Settings setting;
  double x = 0, y = 0;  // its middle on the screen, with the anchors applied
  double width = 0, height = 0, xScale = 1, yScale = 1;
  bool isGroup = false;
  std::vector<LayoutElement> children;  // the lowest first
};

struct LayoutDocument {
  std::vector<LayoutElement> layout;  // the lowest first
};

/// Reads a layout document and places its anchored elements for the present screen. Throws if it is damaged.
LayoutDocument decodeLayout(const engine::Json&);

}  // namespace app
