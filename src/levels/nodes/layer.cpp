#include "levels/nodes/layer.hpp"

#include "levels/nodes/bezier.hpp"
#include "levels/nodes/sprite.hpp"

namespace levels {
namespace {

NodeType typeOfNode(const engine::DisplayObject& object) {
  const auto* node = object.findData<QMNode>();
  return node ? node->qmNodeType : NodeType::none;
}

/// Returns null unless the object is a layer or a batch.
const engine::Group* asBranch(const engine::DisplayObject& object) {
  const NodeType type = typeOfNode(object);
  return type == NodeType::layer || type == NodeType::batch ? dynamic_cast<const engine::Group*>(&object) : nullptr;
}

void fillBranch(engine::Group&, const QMDictionary&, const QuillmapSettings&);

std::shared_ptr<engine::Group> makeBranch(NodeType type, const std::string& name, const QMDictionary& info,
                                          const QuillmapSettings& settings) {
  const auto group = std::make_shared<engine::Group>();
  makeNode(*group, type, name, info).qmZOrder = info.intForKey("ZOrder");
  try {
    fillBranch(*group, info, settings);
  } catch (...) {
    group->remove();  // the physics world holds on to the curves that have a body
    throw;
  }
  return group;
}

std::string nameOfBatch(const QMDictionary& info) {
  for (const char* key : {"UniqueName", "SheetName"})
    if (info.has(key)) return info.stringForKey(key);
  return "UntitledBatch_" + std::to_string(QMSettings::sharedInstance().untitledBatches++);
}

/// Returns null for a child that is not built.
ObjectRef makeChild(engine::Group& parent, const QMDictionary& info, const QuillmapSettings& settings) {
  const std::string type = info.stringForKey("NodeType");
  if (type == "QMSprite") {
    if (!settings.dynamicLoad) return QMSprite::spriteWithDictionary(info, settings);
    QMSettings::sharedInstance().dynamicLoadedSprites.push_back({info, parent.weak<engine::Group>()});
    return nullptr;
  }
  if (type != "QMBatch" && type != "QMBezier" && type != "QMLayer") return nullptr;
  if (typeOfNode(parent) == NodeType::batch) {
    console("ERROR: Batch nodes should not have " + type + " as children.");
    return nullptr;
  }
  if (type == "QMBatch") return makeBranch(NodeType::batch, nameOfBatch(info), info, settings);
  return type == "QMBezier" ? QMBezier::bezierWithDictionary(info) : layerWithDictionary(info, settings);
}

void fillBranch(engine::Group& group, const QMDictionary& info, const QuillmapSettings& settings) {
  for (const auto& entry : info.arrayForKey("Children").dictionaries())
    if (const auto child = makeChild(group, entry, settings)) group.insert(child);
}

void collectNodes(const engine::Group& group, std::optional<NodeType> type, Objects& found) {
  for (const auto& child : group.children()) {
    if (type ? typeOfNode(*child) == type : typeOfNode(*child) != NodeType::none) found.push_back(child);
    if (const auto* branch = asBranch(*child)) collectNodes(*branch, type, found);
  }
}

}  // namespace

std::shared_ptr<engine::Group> layerWithDictionary(const QMDictionary& info, const QuillmapSettings& settings) {
  const std::string name = info.has("UniqueName")
                               ? info.stringForKey("UniqueName")
                               : "UntitledLayer_" + std::to_string(QMSettings::sharedInstance().untitledLayers++);
  return makeBranch(NodeType::layer, name, info, settings);
}

Objects childNodes(const engine::Group& group, NodeType type) {
  Objects found = group.children();
  std::erase_if(found, [&](auto& child) { return typeOfNode(*child) != type; });
  return found;
}

Objects allNodes(const engine::Group& group, std::optional<NodeType> type) {
  Objects found;
  collectNodes(group, type, found);
  return found;
}

ObjectRef nodeWithUniqueName(const engine::Group& group, NodeType type, const std::string& name) {
  for (const auto& node : allNodes(group, type))
    if (qmNode(*node).qmUniqueName == name) return node;
  return nullptr;
}

Objects nodesWithTag(const engine::Group& group, NodeType type, int tag) {
  Objects found;
  for (const auto& child : group.children()) {
    if (typeOfNode(*child) == type && qmNode(*child).qmTag == tag) found.push_back(child);
    if (typeOfNode(*child) == NodeType::batch)
      for (auto& inner : nodesWithTag(*asBranch(*child), type, tag)) found.push_back(std::move(inner));
  }
  return found;
}

}  // namespace levels
