/*
 * Checks when timers and tweens act and in which order their callbacks come. The timer tests drive
 * a bare Timers by hand: each frame begins a pass, moves the clock and then steps. The tween tests
 * go through the app fixture and its wait. Both also cover callbacks that cancel or start others
 * while a frame is being worked through.
 */
#include <gmock/gmock.h>

#include "app_fixture.hpp"
#include "engine/display/shapes.hpp"
#include "engine/time/timers.hpp"
#include "engine/time/tweens.hpp"

using namespace engine;
using testing::ElementsAre;

namespace {

struct TimersTest : testing::Test {
  void play(double time, double frame = 1000.0 / 60) {
    // The small margin absorbs rounding, so that thirty frames of 1000/60 that sum to just under
    // 500 do not bring one more. Only whole frames are played: play(16) moves the clock by 16.67
    // ms.
    for (const double end = now + time - 1e-3; now < end;) {
      timers.beginPass();
      now += frame;
      timers.step();
    }
  }
  double now = 0;
  Timers timers{now};
};

TEST_F(TimersTest, RepeatAtMostOnceAFrameAndDropWhatHasPassed) {
  int slow = 0, quick = 0, thrice = 0;
  timers.start(17, [&](Timer& t) { EXPECT_EQ(t.count(), ++slow); }, -1);
  timers.start(10, [&](Timer&) { ++quick; }, -1);
  timers.start(100, [&](Timer&) { ++thrice; }, 3);
  // This plays 44 frames, up to 733.3 ms. The 17 ms timer is due for the 43rd time at 731, just
  // inside the last frame.
  play(731);
  EXPECT_EQ(slow, 43);
  EXPECT_EQ(quick, 44);  // once in each frame
  EXPECT_EQ(thrice, 3);
  // About 29 intervals of 17 ms pass in each of these two frames, yet each brings a single call.
  play(1000, 500);
  EXPECT_EQ(slow, 45);
}

TEST_F(TimersTest, FireInTheOrderOfTheirTimesAndNeverInThePassThatStartsThem) {
  std::vector<int> calls;
  const auto log = [&](int number) { return [&calls, number](Timer&) { calls.push_back(number); }; };
  timers.beginPass();
  timers.start(0, log(0));  // as a touch does, before the timers of the same pass
  timers.step();
  EXPECT_THAT(calls, ElementsAre());
  timers.start(12, log(3));
  timers.start(5, [&](Timer&) {
    calls.push_back(1);
    timers.start(0, log(4));
  });
  timers.start(5, log(2));
  // One frame makes all of them due. 1 and 2 share a time and keep the order of their starts,
  // while 4 is started during the pass and waits for the next.
  play(16);
  EXPECT_THAT(calls, ElementsAre(0, 1, 2, 3));
  play(16);
  EXPECT_THAT(calls, ElementsAre(0, 1, 2, 3, 4));
}

TEST_F(TimersTest, StopWhenAskedToAlsoInsideACall) {
  int own = 0, other = 0, kept = 0;
  TimerRef victim;
  timers.start(
      10,
      [&](Timer& t) {
        if (++own == 2) {
          t.cancel();
          // The victim is due at the same time but was started later, so its second call is still
          // ahead in this pass and must not come.
          victim->cancel();
        }
      },
      -1);
  victim = timers.start(10, [&](Timer&) { ++other; }, -1);
  const auto paused = timers.start(100, [&](Timer&) { ++kept; });
  // Four frames take 66.7 ms, which leaves 33.3 of the 100. The second pause must not change that
  // rest, which runs out only after the resume.
  play(60);
  paused->pause();
  paused->pause();
  play(500);
  EXPECT_EQ(own, 2);
  EXPECT_EQ(other, 1);
  EXPECT_TRUE(victim->expired());
  paused->resume();
  play(16);
  EXPECT_EQ(kept, 0);
  play(17);
  EXPECT_EQ(kept, 1);
  paused->resume();
  paused->pause();
  play(200);
  EXPECT_EQ(kept, 1);
  EXPECT_EQ(timers.count(), 0);
}

struct TweensTest : AppFixture {
  std::shared_ptr<Rectangle> box = run.stage->add<Rectangle>(0, 0, 10, 10);
  Tweens& tweens = *run.tweens;
};

TEST_F(TweensTest, EndExactlyAndTellOnceWhenAllValuesStand) {
  std::vector<double> seen;
  const auto tell = [&](DisplayObject& object) {
    seen.push_back(object.x());
    seen.push_back(object.alpha());
  };
  // Both tweens end in the same frame. The callback belongs to the first but must already see the
  // alpha of the second, so values are set before anyone is told.
  tweens.to(*box, {.time = 250, .easing = Easing::outElastic, .x = 0.1 + 0.2, .onComplete = tell});
  tweens.to(*box, {.time = 250, .easing = Easing::outExpo, .alpha = 0.3});
  wait(200);
  EXPECT_THAT(seen, ElementsAre());
  wait(100);
  EXPECT_THAT(seen, ElementsAre(0.1 + 0.2, 0.3));
  EXPECT_EQ(tweens.count(), 0);
}

TEST_F(TweensTest, WaitRunBackAddAndHoldStill) {
  box->setPosition(100, 100);
  const auto delayed = tweens.to(*box, {.time = 100, .delay = 100, .x = 50, .delta = true});
  tweens.from(*box, {.time = 100, .y = 500, .rotation = 90});
  EXPECT_EQ(box->y(), 500);
  EXPECT_EQ(box->rotation(), 90);
  wait(50);
  EXPECT_NEAR(box->y(), 300, 1);
  box->setX(200);  // the start is read when the delay is over
  wait(100);
  EXPECT_EQ(box->y(), 100);
  EXPECT_EQ(box->rotation(), 0);
  // After 150 ms the delayed tween is halfway through its run: 200 plus half of 50.
  EXPECT_NEAR(box->x(), 225, 1);
  delayed->pause();
  wait(500);
  EXPECT_NEAR(box->x(), 225, 1);
  delayed->resume();
  wait(60);
  EXPECT_EQ(box->x(), 250);
}

TEST_F(TweensTest, NothingIsCalledAfterACancelOrARemoval) {
  int calls = 0;
  const auto count = [&](DisplayObject&) { ++calls; };
  auto other = run.stage->add<Rectangle>(0, 0, 10, 10), third = run.stage->add<Rectangle>(0, 0, 10, 10);
  // The first one's end takes away the second, whose end comes in the same frame.
  tweens.to(*box, {.time = 50, .x = 9, .onComplete = [&](DisplayObject& o) {
                     // This has to precede the new tween below, which it would otherwise cancel
                     // too.
                     tweens.cancel(o);
                     tweens.cancel(*other);
                     third->remove();
                     tweens.to(o, {.time = 0, .y = 5, .onComplete = count});
                     EXPECT_EQ(o.y(), 5);
                   }});
  tweens.to(*other, {.time = 50, .x = 9, .onComplete = count});
  tweens.to(*third, {.time = 50, .x = 9, .onComplete = count});
  wait(50);
  EXPECT_EQ(calls, 0);
  // The tween without duration set its value at once, but its callback comes only in a later
  // frame. That is the single call counted.
  wait(10);
  EXPECT_EQ(calls, 1);
  EXPECT_EQ(tweens.count(), 0);
}

}  // namespace
