#pragma once
// What outlasts the scenes and lies above them.
//
//   if (auto& snow = overlays().noise) snow->pause();

#include <memory>

#include "lib/game/weather/snow.hpp"

namespace app {

struct Overlays {
  Overlays();
  /// Holds the scenes and, above them, the snow.
  const std::shared_ptr<engine::Group> globalContainer;
  /// The snowfall, from the first visit of the home screen on.
  std::shared_ptr<lib::Snow> noise;
};

Overlays& overlays();

}  // namespace app
