#pragma once
// Everything that `./run --scene NAME` opens: the app's screens, its games, and the scenes for developers. The scripts
// in tests/scripts play each of them.

#include <string>

#include "app/screens/scene_info.hpp"

namespace engine {
class Scenes;
}

namespace scenes {

/// Registers the scenes for developers, and the pages that some of them lead to.
void add(engine::Scenes&);

/// Returns what `--scene` asks for: "NAME", or "NAME:WHAT" with a document, such as "levels:garden" or "editor:5".
/// Throws for an unknown name, and for a document that is missing, with all that exist.
app::SceneInfo named(const std::string&);

/// Returns a line for each name.
std::string overview();

}  // namespace scenes
