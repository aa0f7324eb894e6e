#include <gmock/gmock.h>

#include "app_fixture.hpp"
#include "lib/logic/base_statemachine.hpp"

namespace lib {
namespace {

using testing::ElementsAre;
using HookLog = std::vector<std::string>;

template <class Base>
struct LoggingState : Base {
  LoggingState(std::string name, HookLog& log) : Base(std::move(name)), log(log) {}
  bool before(const StateEvent& event) override {
    note("before");
    return !event.args.has_value();
  }
  void after(const StateEvent&) override { note("after"); }
  void enter(const StateEvent&) override { note("enter"); }
  void leave(const StateEvent&) override { note("leave"); }
  void onDestroy() override { note("destroy"); }
  void note(const std::string& hook) { log.push_back(hook + " " + this->name); }
  HookLog& log;
};

struct BaseStateMachineTest : AppFixture {
  BaseStateMachineTest() {
    fsm->registerStateObject(std::make_unique<LoggingState<BaseState>>("idle", log));
    fsm->registerStateObject(std::make_unique<LoggingState<AsyncState>>("jump", log));
    fsm->addEvent({"jump", {"idle"}, "jump"});
    fsm->addEvent({"rest", {"*"}, "idle"});
    fsm->addChangeStateListener([this](auto& event) { log.push_back(event.from + " to " + event.to); });
    fsm->start("idle");
  }
  HookLog takeLog() { return std::exchange(log, {}); }
  AsyncState& jump() { return dynamic_cast<AsyncState&>(*fsm->getStateObject("jump")); }

  HookLog log;
  std::unique_ptr<BaseStateMachine> fsm = std::make_unique<BaseStateMachine>();
};

TEST_F(BaseStateMachineTest, HooksRunInOrderAndBeforeCanCancel) {
  EXPECT_THAT(takeLog(), ElementsAre("enter idle", "none to idle"));
  EXPECT_TRUE(fsm->doEvent("rest"));
  EXPECT_THAT(takeLog(), ElementsAre()) << "it leads back to the same state";
  EXPECT_FALSE(fsm->doEvent("jump", "no"));
  EXPECT_THAT(takeLog(), ElementsAre("before jump"));
  EXPECT_TRUE(fsm->doEvent("jump"));
  EXPECT_FALSE(fsm->doEvent("jump"));
  fsm.reset();
  EXPECT_THAT(log, ElementsAre("before jump", "leave idle", "destroy idle", "enter jump", "idle to jump", "after jump",
                               "destroy jump"));
}

TEST_F(BaseStateMachineTest, AnAsyncStateHoldsTheMachineUntilItIsDone) {
  for (const bool interrupted : {true, false}) {
    fsm->doEvent("jump");
    takeLog();
    EXPECT_TRUE(fsm->doEvent("rest"));
    jump().interrupt();
    wait(100);
    EXPECT_FALSE(jump().isCompleted());
    EXPECT_EQ(fsm->getStateName(), "jump");
    EXPECT_FALSE(fsm->canDoEvent("rest"));
    jump().setInterruptable(interrupted);
    if (interrupted)
      jump().interrupt();
    else
      jump().ok();
    wait(frameTime);
    EXPECT_THAT(takeLog(), ElementsAre("leave jump", "destroy jump", "enter idle", "jump to idle"));
    EXPECT_EQ(run.timers->count(), 0);
  }
}

TEST_F(BaseStateMachineTest, ForceSkipsLeavingAndDropsAPendingTransition) {
  takeLog();
  fsm->doEventForce("jump");
  EXPECT_THAT(takeLog(), ElementsAre("enter jump", "idle to jump", "after jump"));
  fsm->doEvent("rest");
  fsm->doEventForce("jump");
  jump().ok();
  wait(100);
  EXPECT_EQ(fsm->getStateName(), "jump");
  EXPECT_TRUE(fsm->canDoEvent("rest"));
}

TEST_F(BaseStateMachineTest, EachHookReceivesTheArgumentsOfItsOwnEvent) {
  struct Told : BaseState {
    using BaseState::BaseState;
    void after(const StateEvent& event) override { told = std::any_cast<int>(event.args); }
    int told = 0;
  };
  BaseStateMachine machine;
  for (const char* name : {"first", "second"}) machine.registerStateObject(std::make_unique<Told>(name));
  machine.addEvent({"second", {"first"}, "second"});
  machine.addEvent({"first", {"second"}, "first"});
  machine.start("first");
  machine.addChangeStateListener([&](auto& event) {
    if (event.to == "second") machine.doEvent("first", 2);  // before the hook `after` of the event that led here
  });
  machine.doEvent("second", 1);
  EXPECT_EQ(dynamic_cast<Told*>(machine.getStateObject("second"))->told, 1);
  EXPECT_EQ(dynamic_cast<Told*>(machine.getStateObject("first"))->told, 2);
}

TEST_F(BaseStateMachineTest, ASimpleMachineHasAStateForEachTarget) {
  const auto note = [this](BaseState& state) { log.push_back(state.name); };
  takeLog();
  const auto door = makeSimpleStateMachine("shut", {{"open", {"shut"}, "open"}, {"close", {"open"}, "shut"}},
                                           {{"onLeave_shut", note}, {"onEnter_open", note}});
  door->doEvent("open");
  door->doEvent("close");
  EXPECT_THAT(log, ElementsAre("shut", "open"));
  EXPECT_THROW(makeSimpleStateMachine("shut", {{"open", {"shut"}, "open"}}), engine::Error);
  EXPECT_THROW(makeSimpleStateMachine("ajar", {{"open", {"*"}, "open"}}), engine::Error);
}

}  // namespace
}  // namespace lib
