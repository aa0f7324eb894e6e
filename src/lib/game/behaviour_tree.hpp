#pragma once
// Behaviour trees: they decide what a figure does next. A tree editor exports them as JSON, and the figure answers
// their questions and does their deeds.
//
//   BehaviourTree tree(*parseJson(document), {.tests = {{"Sleepy", [this] { return tired > 5; }}},
//                                             .deeds = {{"Rest", [this] { lieDown(); }},
//                                                       {"GoHome", [this] { walkTo(home); }}}});
//   tree.run();    // as often as the figure shall think
//
// The document; the editor's other fields are ignored:
//
//   {"nodes": [{"type": "Start", "id": "__start__", "children": [
//     {"type": "Selector", "children": [
//       {"type": "Condition", "name": "Sleepy", "func": "Rest"},
//       {"type": "Action", "func": "GoHome"}]}]}]}
//
//   Selector    walks through its children until one succeeds, and then succeeds itself
//   Sequence    walks through its children until one fails, and then fails itself
//   Action      does the deed `func`; always succeeds
//   Condition   if the test `name` holds, does the deed `func` and succeeds
//   Filter      if the test `func` holds, walks through its first child and succeeds, whatever the child did

#include <algorithm>
#include <functional>
#include <map>
#include <nlohmann/json.hpp>
#include <string>
#include <vector>

#include "engine/core/calls.hpp"
#include "engine/json/json.hpp"

namespace lib {

class BehaviourTree {
 public:
  struct Driver {
    std::map<std::string, std::function<bool()>> tests;
    std::map<std::string, std::function<void()>> deeds;
  };

  /// Throws for a document that is no tree, and for a node whose type, test or deed is unknown.
  BehaviourTree(const engine::Json& document, Driver driver) : driver_(std::move(driver)) {
    try {
      const engine::Json& start = document.at("nodes").at(0);
      if (const auto& children = start.at("children"); !children.empty()) root_ = read(children.at(0));
    } catch (const engine::Json::exception& error) {
      throw engine::Error(std::string("This is no behaviour tree: ") + error.what());
    }
  }

  /// Walks through the tree once. Returns whether its first node succeeded.
  bool run() const { return root_ && root_(); }

 private:
  using Node = std::function<bool()>;

  Node read(const engine::Json& node) const {
    const std::string type = node.at("type"), func = node.value("func", "");
    std::vector<Node> children;
    for (const engine::Json& child : node.value("children", engine::Json::array())) children.push_back(read(child));
    const auto succeeds = [](const Node& child) { return child(); };
    if (type == "Selector") return [=] { return std::ranges::any_of(children, succeeds); };
    if (type == "Sequence") return [=] { return std::ranges::all_of(children, succeeds); };
    if (type == "Action") return [deed = find(driver_.deeds, func, node)] { return deed(), true; };
    if (type == "Condition")
      return [test = find(driver_.tests, node.value("name", ""), node), deed = find(driver_.deeds, func, node)] {
        if (!test()) return false;
        deed();
        return true;
      };
    if (type == "Filter")
      return [test = find(driver_.tests, func, node), children] {
        if (!test()) return false;
        if (!children.empty()) children.front()();
        return true;
      };
    refuse(node, "type", type);
  }

  template <class Function>
  static Function find(const std::map<std::string, Function>& known, const std::string& name,
                       const engine::Json& node) {
    const auto found = known.find(name);
    if (found == known.end()) refuse(node, "method", name);
    return found->second;
  }

  [[noreturn]] static void refuse(const engine::Json& node, const std::string& what, const std::string& name) {
    throw engine::Error("The node \"" + node.value("id", "") + "\" of a behaviour tree has the unknown " + what +
                        " \"" + name + "\"");
  }

  Driver driver_;
  Node root_;
};

}  // namespace lib
