#include "app/painting/presets.hpp"

#include <algorithm>
#include <iterator>
#include <string>

#include "engine/core/calls.hpp"

namespace app {

namespace presets {

using enum PreviewType;
constexpr bool yes = true, no = false;

// name, size, spacing, tip, minimal size, preview, random direction, tracked direction, alpha, total alpha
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
    // Further ones, which no screen offers yet.
    {"brush01", 40, 0.25, "brush_crayon.png", 1, line, yes, no, 0.9},
    {"brush02", 80, 0.1, "brush09.png", 1, line, yes, no, 0.5},
    {"brush03", 58, 0.17, "brush03.png", 1, line, yes, {}, 1},
    {"brush04", 75, 0.05, "brush04.png"},
    {"brush05", 66, 0.05, "brush05.png", 1, line, yes, {}, 1},
    {"brush06", 50, 0.1, "ps1.png", 1, line, yes, no, 0.8},
    {"brush07", 104, 0.1, "brush07.png"},
    {"brush08", 40, 0.025, "brush08.png"},
    {"brush10", 100, 0.73, "brush10.png", 1, line, no, yes, 1},
    {"brush11", 64, 0.02, "brush11.png"},
    {"brush34", 52, 0.04, "ps34.png", 1, line, no, no, 0.9},
    {"brushArrow", 84, 1, "brushArrow.png"},
    {"brushCrayon", 36, 0.2, "brushCrayon.png"},
    {"ps1", 50, 0.5, "ps1.png", 1, line, yes, no, 1},
    {"ps18", 50, 0.1, "ps18.png", 1, line, yes, no, 0.7},
    {"ps20", 50, 0.2, "ps20.png", 1, line, yes, no, 0.9},
    {"ps25", 50, 0.2, "ps25.png", 1, line, no, yes, 0.7},
    {"ps55", 50, 0.8, "ps55.png", 1, line, no, yes, 1},
};

}  // namespace presets

const BrushPreset& brushPreset(std::string_view name) {
  const auto found = std::ranges::find(presets::all, name, &BrushPreset::name);
  if (found == std::end(presets::all)) throw engine::Error("There is no brush " + std::string(name));
  return *found;
}

std::span<const BrushPreset> brushPresets() { return presets::all; }

}  // namespace app
