#pragma once
// The brushes that a child can pick, and those that the app paints with itself.

#include <optional>
#include <string_view>

namespace app {

/// How the size preview shows a brush: by a short stroke, or by one stamp.
enum class PreviewType { line, dot };

struct BrushPreset {
  std::string_view name;
  double size;                            // side of a stamp's square, in units
  double spacing;                         // between stamps, as a share of the size
  std::string_view tip = {};              // picture under the brushes' folder; none: a soft disc
  bool randomDirection = false;           // every stamp is turned at random
  double alphaValue = 1;                  // of each stamp
  std::optional<double> totalAlpha = {};  // of a whole stroke; none: as before
  double minimalSize = 1;
  PreviewType previewType = PreviewType::line;
};

/// Throws for an unknown name.
const BrushPreset& brushPreset(std::string_view name);

}  // namespace app
