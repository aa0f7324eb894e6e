#pragma once
// Builds what a layout document describes.
//
//   auto panel = LayoutLoader::createLayoutNode("play_pause");
//   panel->getChild("edit")->setVisible(false);
//
// A layout path is the name of a folder in "assets/psd", or the path of a ".json" file among the assets. A missing or
// damaged document throws.

#include "app/model/loader/psd_loader/layout_node.hpp"

namespace app {

struct LayoutLoader {
  /// It stands nowhere yet. `data`: in place of the layout's own document.
  static std::shared_ptr<LayoutNode> createLayoutNode(const std::string& layoutPath,
                                                      std::shared_ptr<const LayoutDocument> data = {});
  /// Shared with whoever holds it already; in test mode read anew.
  static std::shared_ptr<const LayoutDocument> createLayoutJson(const std::string& layoutPath);
  /// The folder of its pictures, with a closing "/".
  static std::string getImagePath(const std::string& layoutPath);
  /// Another object like one that this layout made, as it was at first.
  static std::shared_ptr<engine::DisplayObject> clone(const std::string& layoutPath, const engine::DisplayObject&);
};

}  // namespace app
