#pragma once
// Finds objects on the screen by name. A path such as "a/b" names a "b" anywhere below an "a".

#include <string>

#include "engine/display/object.hpp"

namespace player {

/// Returns the part of the object's box that lies on the screen and inside all containers around it, in content units.
/// It is empty when the object has slid off the screen or is clipped away. Visibility and alpha don't count here.
engine::Bounds boxOnScreen(const engine::DisplayObject&);

/// Returns the topmost object of that path, at or below `root`, that is visible and at least partly on the screen, or
/// null. An object that others cover still counts.
engine::DisplayObject* findVisible(engine::DisplayObject& root, const std::string& path);

/// Like `findVisible`, but also finds what has slid off the screen or is clipped away, such as a far cell of a list.
engine::DisplayObject* findAnywhere(engine::DisplayObject& root, const std::string& path);

}  // namespace player
