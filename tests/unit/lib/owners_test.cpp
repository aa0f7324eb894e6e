#include <gmock/gmock.h>

#include "engine/display/object.hpp"
#include "engine/run.hpp"
#include "lib/logic/signals.hpp"
#include "lib/time/timer_manager.hpp"
#include "lib/time/transition_manager.hpp"

namespace {

using lib::Signals;
using testing::ElementsAre;
using testing::IsEmpty;

struct OwnersTest : testing::Test {
  void frames(int count) {
    while (count-- > 0) run.frame();
  }
  engine::Run run{{.windowless = true, .width = 96, .height = 128}};
  std::vector<int> calls;
  auto note(int number) {
    return [this, number] { calls.push_back(number); };
  }
};

TEST_F(OwnersTest, TimersPauseAndGoWithTheirOwner) {
  auto timers = std::make_unique<lib::TimerManager>();
  timers->setTimeout(20, note(1));
  timers->setTimeout(60, note(2));
  frames(2);
  EXPECT_THAT(calls, ElementsAre(1));
  timers->pauseAll();
  timers->pauseAll();
  timers->setTimeout(20, note(3));  // a timer that is started during the pause runs
  frames(10);
  EXPECT_THAT(calls, ElementsAre(1, 3));
  timers->resumeAll();
  frames(3);
  EXPECT_THAT(calls, ElementsAre(1, 3, 2));
  timers->setInterval(10, note(4));
  timers.reset();
  frames(3);
  EXPECT_THAT(calls, ElementsAre(1, 3, 2));
}

TEST_F(OwnersTest, ACheckCallsBackOnce) {
  lib::TimerManager timers;
  bool ready = true;
  timers.peroidCheck(10, [&] { return ready; }, note(1));
  EXPECT_THAT(calls, IsEmpty());
  frames(5);
  EXPECT_THAT(calls, ElementsAre(1));
  ready = false;
  timers.peroidCheck(10, [&] { return ready; }, note(2));
  frames(5);
  ready = true;
  frames(1);
  EXPECT_THAT(calls, ElementsAre(1, 2));
}

TEST_F(OwnersTest, TweensPauseAndGoWithTheirOwner) {
  auto a = run.stage->add<engine::Group>(), b = run.stage->add<engine::Group>();
  lib::TransitionManager tweens;
  tweens.to(*a, {.time = 100, .x = 100.0});
  tweens.to(*a, {.time = 100, .y = 100.0});
  tweens.to(*b, {.time = 100, .x = 100.0, .onComplete = [&](auto&) { tweens.to(*b, {.time = 50, .x = 0.0}); }});
  tweens.pauseAll();
  frames(10);
  EXPECT_EQ(a->x(), 0);
  tweens.resumeAll();
  frames(2);
  tweens.cancel(*a);
  EXPECT_EQ(tweens.goingOn(), 1);
  const double x = a->x();
  frames(6);
  EXPECT_EQ(a->x(), x);
  EXPECT_EQ(tweens.goingOn(), 1);
  frames(4);
  EXPECT_EQ(b->x(), 0);
  EXPECT_EQ(tweens.goingOn(), 0);
}

struct SignalsTest : testing::Test {
  Signals signals;
  std::vector<int> calls;
  auto note(int number) {
    return [this, number] { calls.push_back(number); };
  }
};

TEST_F(SignalsTest, CarryAValue) {
  struct Hit {
    int points;
  };
  signals.listen<Hit>("hit", [&](Hit& hit) { calls.push_back(hit.points++); });
  signals.listen<Hit>("hit", [&](const Hit& hit) { calls.push_back(hit.points); });
  signals.listen("hit", note(0));
  Hit hit{5};
  signals.emit("hit", hit);
  EXPECT_THAT(calls, ElementsAre(5, 6, 0));
  EXPECT_ANY_THROW(signals.emit("hit", 5));
  EXPECT_ANY_THROW(signals.emit("hit"));
}

TEST_F(SignalsTest, ChangeWhileTheyAreEmitted) {
  engine::Subscription second;
  signals.listen("a", [&] {
    note(1)();
    second.cancel();
    signals.listen("a", note(4));
    signals.clear("a");
  });
  second = signals.listen("a", note(2));
  signals.listen("a", note(3));
  signals.emit("a");
  EXPECT_THAT(calls, ElementsAre(1, 3));
  EXPECT_FALSE(signals.has("a"));
  signals.emit("a");
  EXPECT_EQ(calls.size(), 2);
}

TEST_F(SignalsTest, APatternReachesAllNamesThatContainIt) {
  signals.listen("game_start", note(1));
  signals.listen("game_stop", note(2));
  signals.listen("end_game", note(3));
  signals.emit_pattern("^game_");
  signals.clear_pattern("stop$");
  signals.emit_pattern("game");
  EXPECT_THAT(calls, ElementsAre(1, 2, 3, 1));
}

TEST_F(SignalsTest, OnceIsOnce) {
  signals.listenOnce("a", [&] {
    note(1)();
    signals.emit("a");
  });
  signals.listenOnce("a", note(2)).cancel();
  signals.emit("a");
  signals.listenOnce<int>("a", [&](int value) { note(value)(); });
  signals.emit("a", 3);
  EXPECT_THAT(calls, ElementsAre(1, 3));
  EXPECT_FALSE(signals.has("a"));
}

}  // namespace
