#pragma once

#include "engine/scene/scenes.hpp"

namespace scenes {

/// A board with every shader effect on the same picture. Their parameters swing to and fro.
class EffectsScene : public engine::Scene {
 public:
  void create(const std::any& parameters) override;
};

}  // namespace scenes
