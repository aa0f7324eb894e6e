#include "lib/logic/action_manager.hpp"

#include <gmock/gmock.h>

#include "engine/run.hpp"
#include "lib/app.hpp"
#include "outside.hpp"

namespace {

using lib::Action;
using lib::ActionManager;
using lib::Call;
using lib::Delay;
using lib::Priority;
using testing::ElementsAre;

struct ActionTest : testing::Test {
  struct Noted : Action {
    Noted(std::vector<std::string>& log, bool yields) : log(log), yields(yields) {}
    void note(const char* what) { log.push_back(name() + " " + what); }
    void start() override { note("starts"); }
    void onInterrupt(Priority priority) override {
      note("is asked");
      if (yields) Action::onInterrupt(priority);
    }
    void onDestroy() override { note("ends"); }
    void onRemove() override { note("is dropped"); }
    std::vector<std::string>& log;
    bool yields;
  };
  ActionTest() {
    for (const char* name : {"a", "b", "c"})
      actions.registerAction(name, [this](const std::any& yields) {
        auto action = std::make_unique<Noted>(log, yields.has_value());
        last = action.get();
        return action;
      });
  }
  engine::Run run{{.windowless = true, .width = 96, .height = 128}};
  lib::App app;
  std::vector<std::string> log;
  Noted* last = nullptr;
  ActionManager actions;
};

TEST_F(ActionTest, OnlyTheNewestRequestWaits) {
  actions.setNextAction("a");
  Noted* a = last;
  actions.setNextAction("b");
  actions.setNextAction("c");
  EXPECT_EQ(actions.getCurrentActionName(), "a");
  a->over();
  EXPECT_EQ(actions.getCurrentActionName(), "c");
  EXPECT_THAT(log, ElementsAre("a starts", "a is asked", "b is dropped", "a ends", "c starts"));
  EXPECT_ANY_THROW(actions.setNextAction("none"));
}

TEST_F(ActionTest, ARequestMayBringItsOwnInterruptHook) {
  int asked = 0;
  actions.setNextAction("a", {}, Priority::normal, [&](Action& action, Priority) {
    ++asked;
    actions.finishAction(action);
  });
  actions.setNextAction("sys.empty");
  EXPECT_EQ(asked, 1);
  EXPECT_EQ(actions.getCurrentActionName(), "sys.empty");
  actions.setNextAction("b");
  Noted* b = last;
  actions.setNextAction("c");
  EXPECT_ANY_THROW(actions.finishAction(*last));
  actions.finishAction(*b);
  EXPECT_THAT(log, ElementsAre("a starts", "a ends", "b starts", "b is asked", "b ends", "c starts"));
}

TEST_F(ActionTest, OneThatYieldsMakesRoomAtOnce) {
  actions.setNextAction("a", true);
  actions.setNextAction("b");
  EXPECT_THAT(log, ElementsAre("a starts", "a is asked", "a ends", "b starts"));
  actions.setNextAction("c");
  actions.clearQueue();
  EXPECT_THAT(std::vector(log.end() - 2, log.end()), ElementsAre("c ends", "b ends"));
}

TEST_F(ActionTest, OneThatEndsTwiceDoesNotEndItsSuccessor) {
  actions.setNextAction("sys.interruptable", Call{.main = [this](Action&) { actions.setNextAction("a"); }});
  EXPECT_EQ(actions.getCurrentActionName(), "a");
  EXPECT_THAT(log, ElementsAre("a starts"));
}

TEST_F(ActionTest, TheConsoleHearsOfActionsOnlyInDebugMode) {
  const Console console;
  actions.setNextAction("a");
  EXPECT_EQ(console.text(), "");
  app.log.debugMode = true;
  actions.clearQueue();
  actions.setNextAction("b");
  EXPECT_EQ(console.text(), "[DEBUG][action-b]start\n");
  app.log.debugMode = false;
}

TEST_F(ActionTest, ADelayRunsToItsEndUnlessItIsStopped) {
  const auto frames = [&](int count) {
    while (count-- > 0) run.frame();
  };
  const Delay delay{.time = 100, .onAfter = [this] { log.push_back("after"); }};
  actions.setNextAction("sys.delay", delay);
  actions.setNextAction("a", true, Priority::high);
  frames(3);
  EXPECT_THAT(log, ElementsAre());
  frames(5);
  EXPECT_THAT(log, ElementsAre("after", "a starts"));
  log.clear();
  actions.setNextAction("sys.delay", delay);
  actions.setNextAction("b", true, Priority::stopDelay);
  frames(10);
  EXPECT_THAT(log, ElementsAre("a is asked", "a ends", "b starts"));
}

}  // namespace
