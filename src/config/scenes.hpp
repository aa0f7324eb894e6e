#pragma once

#include "engine/scene/scenes.hpp"

namespace config {

/// Makes the app's screens known by the names that `SceneInfo` gives them.
void addScenes(engine::Scenes&);

}  // namespace config
