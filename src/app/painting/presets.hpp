#pragma once
// The brushes that a child can pick, and those that the app paints with itself.

#include <optional>
#include <string_view>

namespace app {

/// How the size preview shows a brush: by a short stroke, or by one stamp.
enum class PreviewType { line, dot };

struct BrushPreset {
  std::string_view name;
  double size;                            // the side of a stamp's square, in units
  double spacing;                         // the distance between stamps, as a share of the size
  std::string_view tip = {};              // a file in "assets/images/brushes/"; if empty, stamps are soft discs
  bool randomDirection = false;           // every stamp is turned at random
  double alphaValue = 1;                  // the alpha of each stamp
  std::optional<double> totalAlpha = {};  // the alpha of a whole stroke; if unset, the brush keeps the one that it has
  double minimalSize = 1;
  PreviewType previewType = PreviewType::line;
};

/// Throws for an unknown name.
const BrushPreset& brushPreset(std::string_view name);

}  // namespace app
