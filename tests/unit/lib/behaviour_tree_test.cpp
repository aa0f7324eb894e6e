#include "lib/game/behaviour_tree.hpp"

#include <gmock/gmock.h>

namespace behaviour_tree_test {
using lib::BehaviourTree;

/// Wraps nodes as the tree editor exports them.
engine::Json documentOf(const std::string& root) {
  return *engine::parseJson(
      R"({"title": "new Tree", "autolayout": true, "nodes": [{"type": "Start", "id": "__start__", "children": [)" +
      root + "]}]}");
}

const std::string shopping = R"({"type": "Selector", "func": "", "id": "1", "children": [
  {"type": "Filter", "func": "HasMoney", "id": "2", "children": [{"type": "Sequence", "func": "", "id": "3", "children": [
    {"type": "Action", "func": "BuySugar", "id": "4"}, {"type": "Action", "func": "BuyCar", "id": "5"}]}]},
  {"type": "Condition", "name": "Sleepy", "func": "Rest", "id": "6"},
  {"type": "Action", "func": "GoHome", "id": "7"}]})";

struct BehaviourTreeTest : testing::Test {
  std::string told;
  bool hasMoney = false, sleepy = false;
  BehaviourTree::Driver driver{
      .tests = {{"HasMoney", [this] { return hasMoney; }}, {"Sleepy", [this] { return sleepy; }}},
      .deeds = {{"BuySugar", [this] { told += "buy sugar;"; }},
                {"BuyCar", [this] { told += "buy car;"; }},
                {"Rest", [this] { told += "rest;"; }},
                {"GoHome", [this] { told += "go home;"; }}}};
};

TEST_F(BehaviourTreeTest, DecidesByWhatHoldsNow) {
  const BehaviourTree tree(documentOf(shopping), driver);
  EXPECT_TRUE(tree.run());
  sleepy = true;
  tree.run();
  hasMoney = true;
  tree.run();
  EXPECT_EQ(told, "go home;rest;buy sugar;buy car;");
}

TEST_F(BehaviourTreeTest, EveryNodeTellsWhetherItSucceeded) {
  const std::string sleepy = R"({"type": "Condition", "name": "Sleepy", "func": "Rest"})";
  const std::string goHome = R"({"type": "Action", "func": "GoHome"})";
  struct Case {
    std::string root;
    bool succeeds;
    std::string does;
  };
  for (const Case& c : {Case{R"({"type": "Selector"})", false, ""},
                        {R"({"type": "Sequence", "children": []})", true, ""},
                        {R"({"type": "Sequence", "children": [)" + sleepy + "," + goHome + "]}", false, ""},
                        {R"({"type": "Selector", "children": [)" + sleepy + "," + goHome + "]}", true, "go home;"},
                        {R"({"type": "Filter", "func": "Sleepy", "children": [)" + goHome + "]}", false, ""},
                        {"", false, ""}}) {
    told.clear();
    EXPECT_EQ(BehaviourTree(documentOf(c.root), driver).run(), c.succeeds) << c.root;
    EXPECT_EQ(told, c.does) << c.root;
  }
  hasMoney = true;  // what a filter's child does is not asked for
  EXPECT_TRUE(
      BehaviourTree(documentOf(R"({"type": "Filter", "func": "HasMoney", "children": [)" + sleepy + "]}"), driver)
          .run());
}

TEST_F(BehaviourTreeTest, RefusesWhatItDoesNotKnow) {
  const std::pair<std::string, std::string> cases[] = {
      {R"({"type": "Parallel", "id": "a1"})", "\"a1\".*type \"Parallel\""},
      {R"({"type": "Action", "id": "b2", "func": "Fly"})", "\"b2\".*method \"Fly\""},
      {R"({"type": "Condition", "id": "c3", "name": "Rest", "func": "Rest"})", "\"c3\".*method \"Rest\""},
      {R"({"func": "Rest"})", "no behaviour tree"},
  };
  for (const auto& [root, message] : cases) {
    try {
      BehaviourTree(documentOf(root), driver);
      ADD_FAILURE() << root;
    } catch (const engine::Error& error) {
      EXPECT_THAT(error.what(), testing::ContainsRegex(message));
    }
  }
  EXPECT_THROW(BehaviourTree(engine::Json::array(), driver), engine::Error);
}

}  // namespace behaviour_tree_test
