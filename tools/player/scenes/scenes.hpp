#pragma once
// Scenes for tests and for whoever builds the engine.

#include "app/model/scene_info.hpp"

namespace engine {
class Scenes;
}

namespace scenes {

void add(engine::Scenes&);

/// The scene that `--scene` asks for. Beside the scenes' own names there are "editor" for a free build, "editor:KEY"
/// for a course, and "editor:data/NAME" for a saved work. The name of a game opens that game, in the same way with a
/// course's sample or a saved work. "result" and "result:SCORE" show a sample as a finished build.
app::SceneInfo named(const std::string&);

}  // namespace scenes
