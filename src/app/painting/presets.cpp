#include "app/painting/presets.hpp"

#include <algorithm>
#include <iterator>
#include <string>

#include "engine/core/calls.hpp"

namespace app {

namespace presets {

using enum PreviewType;
constexpr bool yes = true, no = false;

constexpr BrushPreset all[] = {
    // For the child: soft pen, fur, dots, stars, eraser.
    {"default", 60, 0.09, "", 1, line, no, no, 1, 0.92},
    {"brush09", 80, 0.2, "brush09.png", 1, line, yes, no, 0.5},
    {"brush12", 144, 1, "brush12.png", 1, line, yes, no, 0.8},
    {"brush13", 144, 0.8, "brush13.png", 60, dot, yes, no, 0.8},
    {"brushEraser", 60, 0.045, "brushEraser.png", 1, line, no, no, 1},
    // For the app: dotted outlines, cuts through paper, gestures.
    {"brushContour", 60, 0.08, "brushEraser.png", 1, line, no, no, 1},
    {"brushCut", 10, 0.08, "brushEraser.png", 1, line, no, no, 1},
    {"brushGesture", 100, 0.2, "brushEraser.png", 1, line, no, no, 1},
};

}  // namespace presets

const BrushPreset& brushPreset(std::string_view name) {
  const auto found = std::ranges::find(presets::all, name, &BrushPreset::name);
  if (found == std::end(presets::all)) throw engine::Error("There is no brush " + std::string(name));
  return *found;
}

}  // namespace app
