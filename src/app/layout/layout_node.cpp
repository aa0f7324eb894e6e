/*
 * Keeps a dictionary of names beside the group's drawn children and looks elements up in it alone,
 * so that one moved to another group is still found.
 */
#include "app/layout/layout_node.hpp"

#include "engine/core/calls.hpp"

namespace app {

void LayoutNode::addChild(const std::shared_ptr<DisplayObject>& child) {
  if (childrenDict_.emplace(child->name, child).second)
    insert(child);
  else
    child->remove();
}

/// Unlike `lib::resetGroupCenter` it also keeps empty groups in their places, because they are placeholders.
void LayoutNode::centering() {
  // Measured before anything moves, because the children's shift and the node's own must cancel
  // out: with the centre at local (30, 10), a child at (50, 10) goes to (20, 0).
  const engine::Point centre = lib::getWorldPos(*this), shift = toLocal(centre);
  for (const auto& child : children()) child->setPosition(child->position() - shift);
  setPosition(parent() ? parent()->toLocal(centre) : centre);
}

std::shared_ptr<engine::DisplayObject> LayoutNode::findChild(const std::string& path) const {
  // For "btns/close", "btns" is looked up here and "close" in that group; without a slash,
  // `substr` takes the whole path.
  const size_t slash = path.find('/');
  const auto found = childrenDict_.find(path.substr(0, slash));
  if (found == childrenDict_.end()) return nullptr;
  if (slash == path.npos) return found->second;
  const auto* group = dynamic_cast<const LayoutNode*>(found->second.get());
  return group ? group->findChild(path.substr(slash + 1)) : nullptr;
}

void LayoutNode::notFound(const std::string& path) const {
  throw engine::Error(loadPath_ + ": " + path + " not found!!!");
}

const LayoutElement& infoOf(const engine::DisplayObject& object) {
  const auto* info = object.findData<LayoutInfo>();
  if (!info) throw engine::Error("\"" + object.name + "\" is no element of a layout");
  return *info->element;
}

}  // namespace app
