#pragma once
// Builds what a layout document describes.
//
//   auto panel = LayoutLoader::createLayoutNode("play_pause");
//   panel->getChild("edit")->setVisible(false);
//
// A layout path is the name of a folder in "assets/psd", or the path of a ".json" file among the assets. A missing or
// damaged document throws.

#include "app/layout/layout_node.hpp"

namespace app {

struct LayoutLoader {
  /// Builds a layout into a new group that has no parent yet. If `data` is given, it replaces the layout's own
  /// document.
  static std::shared_ptr<LayoutNode> createLayoutNode(const std::string& layoutPath,
                                                      std::shared_ptr<const LayoutDocument> data = {});
  /// Returns the decoded document. It is cached while anybody holds it, but in test mode it is always read anew.
  static std::shared_ptr<const LayoutDocument> createLayoutJson(const std::string& layoutPath);
  /// Returns the folder of the layout's pictures, with a closing "/".
  static std::string getImagePath(const std::string& layoutPath);
  /// Builds an object of this layout once more from its element. Later changes to the original are not copied.
  static std::shared_ptr<engine::DisplayObject> clone(const std::string& layoutPath, const engine::DisplayObject&);
};

}  // namespace app
