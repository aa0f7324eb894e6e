#pragma once
// The scenes for developers. The scripts in tests/scripts play each of them.

#include "app/screens/scene_info.hpp"

namespace engine {
class Scenes;
}

namespace scenes {

/// Registers the scenes "engine", "example", "levels", "stage" and "toolkit", and the pages that "engine" and "toolkit"
/// lead to.
void add(engine::Scenes&);

/// Returns the scene that `--scene` asks for. Beside the scenes' own names there are "editor" for a free build,
/// "editor:KEY" for a course, and "editor:data/NAME" for a saved work. The name of a game opens that game, in the same
/// way with a course's sample or a saved work. "result" and "result:SCORE" show a sample as a finished build.
/// "car", "car:ROAD" and "car:ROAD:CAR" open the car game.
app::SceneInfo named(const std::string&);

}  // namespace scenes
