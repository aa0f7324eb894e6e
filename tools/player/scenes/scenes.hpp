#pragma once
// Scenes for tests and for whoever builds the engine.

namespace engine {
class Scenes;
}

namespace scenes {

void add(engine::Scenes&);

}  // namespace scenes
