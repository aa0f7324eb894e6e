#pragma once
// The brushes that a child can pick, and those that the app paints with itself.

#include <optional>
#include <span>
#include <string_view>

namespace app {

/// How the size preview shows a brush: by a short stroke, or by one stamp.
enum class PreviewType { line, dot };

struct BrushPreset {
  std::string_view name;
  double size;                // the side of a stamp's square, in units
  double spacing;             // the distance between stamps, as a share of the size
  std::string_view tip = {};  // a file in "assets/images/brushes/"; if empty, stamps are soft discs
  double minimalSize = 1;
  PreviewType previewType = PreviewType::line;
  // What is unset here stays as the brush has it.
  std::optional<bool> randomDirection = {};  // every stamp is turned at random
  std::optional<bool> trackDirection = {};   // every stamp is turned to where the stroke goes
  std::optional<double> alphaValue = {};     // the alpha of each stamp
  std::optional<double> totalAlpha = {};     // the alpha of a whole stroke
};

/// Throws for an unknown name.
const BrushPreset& brushPreset(std::string_view name);
std::span<const BrushPreset> brushPresets();

}  // namespace app
