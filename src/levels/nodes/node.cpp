#include "levels/nodes/node.hpp"

#include "levels/documents/settings.hpp"

namespace levels {
namespace {

/// Returns the names of the triggers that a custom class has, or null for a class that does not exist.
const std::vector<std::string>* propertiesOfClass(const std::string& className) {
  static const std::map<std::string, std::vector<std::string>> classes = {
      {"Default",
       {"onLoad",
        "onCollidedWith",
        "onCollidedWithEnded",
        "onRptCollidedWith",
        "onRptCollidedWithEnded",
        "onTouch",
        "onButtonPress",
        "onButtonRelease",
        "onCounter",
        "onRptCounter",
        "onRoleCollied",
        "onRoleCollied1",
        "onCarEnd",
        "onCarEnd1",
        "onRepeatableCollided",
        "onRepeatableCollided1",
        "onReCarEnd",
        "onReCarEnd1",
        "onPlayerTrigger",
        "onCamera"}},
      {"IronElevatorDown", {"onRoleCollied"}},
      {"PhysicToDynamicClass", {"onRoleCollied"}},
      {"RockDown", {"onRoleCollied"}},
      {"Touchwoodupdown", {"onRoleCollied"}},
      {"normalwood", {"onRoleCollied"}},
      {"MoveLeftRightCLass", {"onLoad"}},
      {"MoveUpDownClass", {"onLoad"}},
      {"RotateClass", {"onLoad"}},
  };
  const auto found = classes.find(className);
  return found == classes.end() ? nullptr : &found->second;
}

std::optional<CustomClass> readCustomClass(const QMDictionary& info) {
  CustomClass instance{info.stringForKey("ClassName"), {}};
  const auto* properties = propertiesOfClass(instance.className);
  if (!properties) return std::nullopt;
  const auto values = info.dictForKey("ClassRepresentation").value_or(QMDictionary());
  for (const auto& property : *properties) {
    if (!values.has(property)) continue;
    if (auto text = values.stringForKey(property); !text.empty()) instance.properties[property] = std::move(text);
  }
  return instance;
}

struct Identity {
  std::string text = "object" + std::to_string(++QMSettings::sharedInstance().identities);
};

}  // namespace

QMNode& makeNode(engine::DisplayObject& object, NodeType type, const std::string& name, const QMDictionary& info) {
  QMNode& node = qmNode(object);
  node.qmNodeType = type;
  node.qmUniqueName = name;
  object.name = name;
  if (const auto customClass = info.dictForKey("CustomClassInfo"))
    node.qmUserCustomInfo = readCustomClass(*customClass);
  return node;
}

const std::string& identityText(engine::DisplayObject& object) { return object.data<Identity>().text; }

}  // namespace levels
