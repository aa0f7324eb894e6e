#pragma once
// Objects on the screen by their names; "a/b" is a "b" anywhere under an "a".

#include <string>

#include "engine/display/object.hpp"

namespace player {

inline bool carriesName(const engine::DisplayObject& object, const std::string& path) {
  const size_t slash = path.rfind('/');
  if (object.name != path.substr(slash + 1)) return false;
  if (slash == path.npos) return true;
  for (const engine::DisplayObject* above = object.parent(); above; above = above->parent())
    if (carriesName(*above, path.substr(0, slash))) return true;
  return false;
}

/// The topmost visible one.
inline engine::DisplayObject* findVisible(engine::DisplayObject& object, const std::string& path) {
  if (!object.visible() || object.alpha() <= 0) return nullptr;
  if (auto* group = dynamic_cast<engine::Group*>(&object))
    for (int i = group->count() - 1; i >= 0; --i)
      if (engine::DisplayObject* found = findVisible(group->child(i), path)) return found;
  return carriesName(object, path) ? &object : nullptr;
}

}  // namespace player
