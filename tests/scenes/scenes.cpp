#include "scenes.hpp"

#include "engine.hpp"
#include "engine/scene/scenes.hpp"

namespace scenes {

void add(engine::Scenes& scenes) {
  scenes.add("engine", [] { return std::make_unique<EngineScene>(); });
}

}  // namespace scenes
