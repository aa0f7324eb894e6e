#pragma once
// The snowfall, which lies above the scenes and outlasts them.
//
//   if (auto& snow = overlays().noise) snow->pause();

#include <memory>

#include "lib/graphics/snow.hpp"

namespace app {

struct Overlays {
  Overlays();
  /// Holds the scenes and, above them, the snow.
  const std::shared_ptr<engine::Group> globalContainer;
  /// The snowfall. It is null until the home screen is visited for the first time.
  std::shared_ptr<lib::Snow> noise;
};

Overlays& overlays();

/// Hides the snowfall for as long as it exists. A screen without snow holds one for its visit; the snow comes back when
/// the last one is gone.
class NoSnow {
 public:
  NoSnow();
  NoSnow(const NoSnow&) = delete;
  ~NoSnow();
};

}  // namespace app
