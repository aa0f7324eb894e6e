#pragma once

#include "engine/scene/scenes.hpp"

namespace scenes {

/// A playground that shows each ability of the engine once.
class EngineScene : public engine::Scene {
 public:
  void create(const std::any& parameters) override;
  void destroy() override;
};

}  // namespace scenes
