#pragma once

#include <algorithm>
#include <string>

#include "app/lib/spine_helper/draw_config.hpp"
#include "lib/app.hpp"
#include "lib/graphics/images.hpp"

namespace bench {

/// Returns the full name of the drawn face with the most pixels.
inline std::string largestFace() {
  const auto area = [](const std::string& name) {
    const auto size = lib::app().images->getImageInfo("assets/spine/shape/face/" + name + "/images/main.png").value();
    return size.width * size.height;
  };
  return "face/" + std::ranges::max(app::drawConfig().partsList(app::PartType::face), {}, area);
}

}  // namespace bench
