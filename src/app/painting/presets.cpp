#include "app/painting/presets.hpp"

#include <algorithm>
#include <iterator>
#include <string>

#include "engine/core/calls.hpp"

namespace app {

namespace presets {

constexpr BrushPreset all[] = {
    // For the child: soft pen, fur, dots, stars, eraser.
    {.name = "default", .size = 60, .spacing = 0.09, .totalAlpha = 0.92},
    {.name = "brush09", .size = 80, .spacing = 0.2, .tip = "brush09.png", .randomDirection = true, .alphaValue = 0.5},
    {.name = "brush12", .size = 144, .spacing = 1, .tip = "brush12.png", .randomDirection = true, .alphaValue = 0.8},
    {.name = "brush13",
     .size = 144,
     .spacing = 0.8,
     .tip = "brush13.png",
     .randomDirection = true,
     .alphaValue = 0.8,
     .minimalSize = 60,
     .previewType = PreviewType::dot},
    {.name = "brushEraser", .size = 60, .spacing = 0.045, .tip = "brushEraser.png"},
    // For the app: dotted outlines, cuts through paper, gestures.
    {.name = "brushContour", .size = 60, .spacing = 0.08, .tip = "brushEraser.png"},
    {.name = "brushCut", .size = 10, .spacing = 0.08, .tip = "brushEraser.png"},
    {.name = "brushGesture", .size = 100, .spacing = 0.2, .tip = "brushEraser.png"},
};

}  // namespace presets

const BrushPreset& brushPreset(std::string_view name) {
  const auto found = std::ranges::find(presets::all, name, &BrushPreset::name);
  if (found == std::end(presets::all)) throw engine::Error("There is no brush " + std::string(name));
  return *found;
}

}  // namespace app
