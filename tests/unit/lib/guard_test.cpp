#include "app_fixture.hpp"
#include "lib/context.hpp"
#include "lib/core/callback.hpp"
#include "lib/logic/action_manager.hpp"

namespace {

using GuardTest = AppFixture;

TEST_F(GuardTest, AnObjectOutlastsItsCallAndIsNotCalledAfterItsRemoval) {
  auto* group = run.stage->add<engine::Group>().get();
  const auto weak = group->weak();
  const std::function<int(int)> removeIt = group->guard([&](int answer) {
    group->remove();
    EXPECT_FALSE(weak.expired());
    return answer;
  });
  EXPECT_EQ(removeIt(7), 7);
  EXPECT_TRUE(weak.expired());
  EXPECT_EQ(removeIt(7), 0);

  const auto held = run.stage->add<engine::Group>();
  const lib::Callback<int> early = held->guard([] { FAIL(); });
  run.stage->clear();
  early(1);
  held->guard([] { FAIL(); })();
}

TEST_F(GuardTest, AContextPausesResumesAndEndsAsOne) {
  lib::Context context;
  int calls = 0;
  const auto count = [&](auto&...) { ++calls; };
  const auto group = run.stage->add<engine::Group>();
  const auto startBoth = [&] {
    context.timerMgr.setTimeout(100, count);
    context.transMgr.to(*group, {.time = 100, .x = 5, .onComplete = count});
  };
  startBoth();
  context.pause();
  wait(200);
  EXPECT_EQ(calls, 0);
  context.resume();
  wait(200);
  EXPECT_EQ(calls, 2);

  startBoth();
  context.signals.listen("ping", count);
  const auto old = context.guard(count);
  context.end();
  old();
  context.signals.emit("ping");
  wait(200);
  EXPECT_EQ(calls, 2);
  context.guard(count)();
  EXPECT_EQ(calls, 3);

  std::vector<bool> told;
  const engine::ScopedSubscription listening = context.onPauseChanged([&](bool paused) { told.push_back(paused); });
  context.pause();
  context.end();
  EXPECT_FALSE(context.paused());
  EXPECT_EQ(told, (std::vector{true, false}));
}

TEST_F(GuardTest, AContextsFramesStopInAPauseAndEndWithIt) {
  lib::Context context;
  double played = 0;
  const auto frames = context.eachFrame([&](double milliseconds) { played += milliseconds; });
  wait(100);
  context.pause();
  wait(100);
  context.resume();
  wait(100);
  EXPECT_NEAR(played, 200, 1e-6);
  context.end();
  wait(100);
  EXPECT_NEAR(played, 200, 1e-6);
}

TEST_F(GuardTest, ADelayThatEndsBeforeItBeginsLeavesNoTimer) {
  lib::ActionManager actions;
  actions.setNextAction("sys.delay", lib::Delay{.time = 100, .onBefore = [&] { actions.clearQueue(); }});
  EXPECT_EQ(run.timers->count(), 0);
}

TEST_F(GuardTest, AnyManagerClearsATimer) {
  lib::Context one, other;
  other.timerMgr.clearTimer(one.timerMgr.setTimeout(10, [] { FAIL(); }));
  other.timerMgr.clearTimer(nullptr);
  wait(50);
}

}  // namespace
