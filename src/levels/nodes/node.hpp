#pragma once
// What every node of a level knows of itself. Nodes are ordinary display objects that carry this as data, so any object
// can take the place of one.
//
//   if (qmNode(*sprite).qmTag == 1) shelters.push_back(sprite);

#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/display/object.hpp"
#include "levels/documents/property_list.hpp"

namespace levels {

class QuillmapLoader;

using ObjectRef = std::shared_ptr<engine::DisplayObject>;
using Objects = std::vector<ObjectRef>;

enum class NodeType { none, layer, batch, sprite, bezier, boundaryLine };

/// The triggers that a level's author has given to a node. The class decides which triggers the node can have.
struct CustomClass {
  std::string className;
  /// Action strings by the trigger's name, such as "onTouch". Triggers that the author left empty are not listed.
  std::map<std::string, std::string> properties;
};

struct QMNode {
  NodeType qmNodeType = NodeType::none;
  std::string qmUniqueName;  // despite its name, several nodes can share one
  std::optional<int> qmTag;  // layers and batches have none
  int qmZOrder = 0;          // does not affect the stacking, which follows the document's order
  std::optional<CustomClass> qmUserCustomInfo;

  std::weak_ptr<QuillmapLoader> loaderID;  // the level it belongs to
  std::string levelName;                   // that level's file name, for messages
};

/// Returns the node data of an object. An object that is no node gets empty data.
inline QMNode& qmNode(engine::DisplayObject& object) { return object.data<QMNode>(); }

/// Makes an object a node of the given type and name, with the custom class that its dictionary names.
QMNode& makeNode(engine::DisplayObject&, NodeType, const std::string& name, const QMDictionary& info = {});

/// Returns the level that an object belongs to, or null.
inline std::shared_ptr<QuillmapLoader> levelOf(engine::DisplayObject& object) { return qmNode(object).loaderID.lock(); }

/// Returns a text that is always the same for one object and never the same for another.
const std::string& identityText(engine::DisplayObject&);

}  // namespace levels
