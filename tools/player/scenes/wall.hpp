#pragma once

#include <string>

#include "app/character/draw_config.hpp"
#include "app/painting/material.hpp"
#include "lib/app.hpp"

namespace scenes {

/// Covers the screen, or a part of it, with paper such as "large/3".
inline void addWall(engine::Group& view, const std::string& material,
                    const engine::Bounds& box = lib::app().screen.bounds()) {
  const auto wall = view.add<engine::Rectangle>(box.centre().x, box.centre().y, box.width(), box.height());
  app::setMaterial(*wall, app::DrawConfig::getTexturePath(material), box);
}

}  // namespace scenes
