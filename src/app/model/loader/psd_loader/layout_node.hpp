#pragma once
// The display group of a layout document, or of a group in it.

#include <map>

#include "app/model/loader/psd_loader/layout_decode.hpp"
#include "lib/graphics/display_ext.hpp"

namespace app {

class LayoutNode : public engine::Group {
 public:
  explicit LayoutNode(std::string loadPath) : loadPath_(std::move(loadPath)) {}

  /// Under its name. Of two with one name the first stays.
  void addChild(const std::shared_ptr<engine::DisplayObject>&);

  /// The element of that name, or at a path like "btns1/btns/close", wherever it was put since. Throws when the
  /// document has none of that kind.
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

/// Carried by every object that a layout made.
struct LayoutInfo {
  std::shared_ptr<const LayoutElement> element;
};
/// What the document says of such an object.
const LayoutElement& infoOf(const engine::DisplayObject&);

}  // namespace app
