#include "find.hpp"

#include "engine/run.hpp"

namespace player {
namespace {

using engine::Bounds;
using engine::DisplayObject;

/// Returns whether the object has the path's last name, and its ancestors the names before it.
bool carriesName(const DisplayObject& object, const std::string& path) {
  const size_t slash = path.rfind('/');
  if (object.name != path.substr(slash + 1)) return false;
  if (slash == path.npos) return true;
  for (const DisplayObject* above = object.parent(); above; above = above->parent())
    if (carriesName(*above, path.substr(0, slash))) return true;
  return false;
}

/// Returns the part of a box inside a frame. A box that only touches the frame from outside, like the next page of a
/// pager, is clipped away. A box without an area, like that of an empty group, is kept as long as it lies within the
/// frame.
Bounds clipped(const Bounds& box, const Bounds& frame) {
  constexpr double sliver = 0.01;  // units; less than this is a rounding error
  const Bounds common{std::max(box.xMin, frame.xMin), std::max(box.yMin, frame.yMin), std::min(box.xMax, frame.xMax),
                      std::min(box.yMax, frame.yMax)};
  const bool across = common.xMax - common.xMin >= std::min(sliver, box.width());
  const bool down = common.yMax - common.yMin >= std::min(sliver, box.height());
  return across && down ? common : Bounds{};
}

/// Returns the topmost visible object that is wanted, or null.
DisplayObject* topmost(DisplayObject& root, const std::function<bool(const DisplayObject&)>& wanted) {
  if (!root.visible() || root.alpha() <= 0) return nullptr;
  if (auto* group = dynamic_cast<engine::Group*>(&root))
    for (int i = group->count() - 1; i >= 0; --i)
      if (DisplayObject* found = topmost(group->child(i), wanted)) return found;
  return wanted(root) ? &root : nullptr;
}

}  // namespace

Bounds boxOnScreen(const DisplayObject& object) {
  const engine::Screen& screen = engine::run().screen;
  const auto [left, top] = screen.origin;
  Bounds box = clipped(object.contentBounds(), {left, top, left + screen.visible.width, top + screen.visible.height});
  for (const DisplayObject* above = object.parent(); above; above = above->parent())
    if (dynamic_cast<const engine::Container*>(above)) box = clipped(box, above->contentBounds());
  return box;
}

DisplayObject* findVisible(DisplayObject& root, const std::string& path) {
  return topmost(root, [&](auto& object) { return carriesName(object, path) && !boxOnScreen(object).empty(); });
}

DisplayObject* findAnywhere(DisplayObject& root, const std::string& path) {
  return topmost(root, [&](auto& object) { return carriesName(object, path); });
}

}  // namespace player
