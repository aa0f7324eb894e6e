#pragma once
// The display group of a layout document, or of a group in it.

#include <map>

#include "app/layout/layout_decode.hpp"
#include "lib/graphics/display_ext.hpp"

namespace app {

class LayoutNode : public engine::Group {
 public:
  explicit LayoutNode(std::string loadPath) : loadPath_(std::move(loadPath)) {}

  /// Inserts a child that `getChild` finds by its name. If that name is taken, the new child is removed instead.
  void addChild(const std::shared_ptr<engine::DisplayObject>&);
  /// Lets `getChild` find another object under a name. What the node shows stays as it is.
  void repalceChild(const std::string& name, const std::shared_ptr<engine::DisplayObject>& child) {
    childrenDict_[name] = child;
  }

  /// Returns the element of that name, or at a path like "btns1/btns/close", even if it has been moved to another group
  /// since. Throws if there is none, or if it is no `T`.
  template <class T = engine::DisplayObject>
  std::shared_ptr<T> getChild(const std::string& path) const {
    if (auto child = std::dynamic_pointer_cast<T>(findChild(path))) return child;
    notFound(path);
  }

  /// Moves the origin to the middle of the content; nothing moves on the screen.
  void centering();

 protected:
  void onRemove() override { childrenDict_.clear(); }

 private:
  std::shared_ptr<engine::DisplayObject> findChild(const std::string& path) const;
  [[noreturn]] void notFound(const std::string& path) const;

  std::string loadPath_;
  std::map<std::string, std::shared_ptr<engine::DisplayObject>> childrenDict_;
};

/// Is attached, with `data`, to every object that a layout made.
struct LayoutInfo {
  std::shared_ptr<const LayoutElement> element;
  std::string filePath = {};  // the picture that an image shows, or that a placeholder stands for
};
/// Returns the element from which an object was made. Throws for an object that no layout made.
const LayoutElement& infoOf(const engine::DisplayObject&);

}  // namespace app
