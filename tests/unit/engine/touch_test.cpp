/*
 * Checks who hears a touch: the objects under the finger from the top down until one takes it, or
 * the holder of the focus alone. Listeners write what they hear into one shared log, and a
 * listener on the run's own events adds "nobody" for what no object took. Each call of the finger
 * helper empties that log, sends one event, plays a frame and returns what was heard.
 */
#include <gmock/gmock.h>

#include "engine/display/shapes.hpp"
#include "engine/run.hpp"
#include "engine/touch/touch.hpp"

using namespace engine;
using testing::ElementsAre;

namespace {

struct TouchTest : testing::Test {
  /// Logs "name phase" for each event it hears.
  std::shared_ptr<Rectangle> add(Group& parent, const std::string& name, bool takes) {
    auto box = parent.add<Rectangle>(0, 0, 200, 200);
    box->name = name;
    listen(*box, takes);
    return box;
  }
  void listen(DisplayObject& object, bool takes) {
    object.listen<TouchEvent>([this, takes](TouchEvent& e) {
      log(e.target->name, e);
      return takes;
    });
  }
  void log(const std::string& who, const TouchEvent& e) {
    // Indexed by the phase's number, so the order must match that of TouchPhase.
    constexpr const char* names[] = {"began", "moved", "ended", "cancelled"};
    heard.push_back(who + " " + names[int(e.phase)]);
  }
  std::vector<std::string> finger(TouchPhase phase, double x, double y, int device = 1) {
    heard.clear();
    run.touches->finger(device, phase, {x, y});
    run.frame();
    return heard;
  }

  engine::Run run{{.windowless = true, .width = 96, .height = 128}};
  Subscription global = run.events.listen<TouchEvent>([this](TouchEvent& e) { log("nobody", e); });
  std::vector<std::string> heard;
};

TEST_F(TouchTest, GoesFromTheTopDownUntilTaken) {
  auto group = run.stage->add<Group>();
  group->name = "group";
  add(*group, "low", true);
  auto middle = add(*group, "middle", false);
  auto top = add(*run.stage, "top", false);
  run.stage->add<Rectangle>(0, 0, 500, 500);  // without a listener it stops nothing
  listen(*group, true);
  EXPECT_THAT(finger(TouchPhase::began, 50, 50), ElementsAre("top began", "middle began", "low began"));
  EXPECT_THAT(finger(TouchPhase::moved, 300, 50), ElementsAre("nobody moved"));

  // An object that is transparent or hidden is passed over, so only the lowest one is left to hear
  // the move.
  top->setAlpha(0);
  middle->setVisible(false);
  EXPECT_THAT(finger(TouchPhase::moved, 50, 50), ElementsAre("low moved"));
  // This makes the middle one hittable although it stays hidden. Hiding the whole group further
  // down still shuts it out.
  middle->setHitTestable(true);
  EXPECT_THAT(finger(TouchPhase::moved, 51, 50), ElementsAre("middle moved", "low moved"));
  group->setVisible(false);
  EXPECT_THAT(finger(TouchPhase::ended, 50, 50), ElementsAre("nobody ended"));

  // The hit test follows the rotation, so the corners of the bounding box are not hit.
  group->setVisible(true);
  // Rectangles lie centred on their position, so this one reaches 100 to each side. Turned by 45
  // degrees it is a diamond that reaches 141 along the axes: (120, 0) is now inside, while (120,
  // 120) is outside, though within the bounding box.
  group->setRotation(45);
  EXPECT_THAT(finger(TouchPhase::began, 120, 0), ElementsAre("middle began", "low began"));
  EXPECT_THAT(finger(TouchPhase::moved, 120, 120), ElementsAre("nobody moved"));
}

TEST_F(TouchTest, ATurnedContainerCutsTouches) {
  auto window = run.stage->add<Container>(100, 100);
  window->setRotation(45);
  add(*window, "inside", true);
  EXPECT_THAT(finger(TouchPhase::began, 65, 0), ElementsAre("inside began"));
  // The turned window reaches about 71 along the axes, and a point is inside while its x and y add
  // up to no more than that. 45 + 45 is 90: still on the larger child, but cut off by the window.
  EXPECT_THAT(finger(TouchPhase::moved, 45, 45), ElementsAre("nobody moved"));
}

TEST_F(TouchTest, FocusPassesFromHandToHandAndEndsWithItsHolder) {
  auto list = add(*run.stage, "list", true), item = add(*run.stage, "item", false);
  item->listen<TouchEvent>([&](TouchEvent& e) {  // hands the finger to the list, from the next event on
    if (e.phase == TouchPhase::began) run.touches->setFocus(*list, e.id);
  });
  // A second listener that logs nothing and returns nothing. The list must still be logged once
  // for each event.
  list->listen<TouchEvent>([&](TouchEvent&) {});
  EXPECT_THAT(finger(TouchPhase::began, 0, 0), ElementsAre("item began", "list began"));
  EXPECT_THAT(finger(TouchPhase::moved, 1000, 1000), ElementsAre("list moved"));
  // The focus belongs to one touch, so a second finger does not go to the list.
  EXPECT_THAT(finger(TouchPhase::began, 900, 900, 2), ElementsAre("nobody began"));
  list->setVisible(false);
  // Hiding the holder does not end its focus, but removing it does. The touch then goes by
  // position again.
  EXPECT_THAT(finger(TouchPhase::moved, 1000, 1001), ElementsAre("list moved"));
  list->remove();
  EXPECT_THAT(finger(TouchPhase::moved, 50, 50), ElementsAre("item moved", "nobody moved"));
  EXPECT_THAT(finger(TouchPhase::ended, 50, 50), ElementsAre("item ended", "nobody ended"));
  // The finger was lifted, so a move without a new beginning is dropped.
  EXPECT_THAT(finger(TouchPhase::moved, 50, 50), ElementsAre());
  // Ids that belong to no touch must be ignored by both calls.
  run.touches->setFocus(*item, 99);
  run.touches->clearFocus(0);
}

TEST_F(TouchTest, AFingerThatIsTakenAwayLeavesItsHolder) {
  auto list = add(*run.stage, "list", true), button = add(*run.stage, "button", true);
  const auto hold = [this](DisplayObject& holder, int device) {
    TouchId id = 0;
    // The id is known only from the event itself. The finger lands beside both objects, so nobody
    // takes the event and it gets through to this listener.
    ScopedSubscription watching = run.events.listen<TouchEvent>([&](TouchEvent& e) { id = e.id; });
    finger(TouchPhase::began, 300, 50, device);  // beside both
    run.touches->setFocus(holder, id);
  };
  hold(*button, 1);
  hold(*list, 2);
  heard.clear();
  // Only the list's touch loses its holder, which is told at once. The finger stays down, and its
  // next move finds nobody at that place, while the button keeps its own finger.
  run.touches->takeAway(list.get());
  EXPECT_THAT(heard, ElementsAre("list cancelled"));
  EXPECT_THAT(finger(TouchPhase::moved, 300, 50, 2), ElementsAre("nobody moved"));
  EXPECT_THAT(finger(TouchPhase::moved, 300, 50, 1), ElementsAre("button moved"));
  run.touches->takeAway();
  EXPECT_THAT(finger(TouchPhase::ended, 300, 50, 1), ElementsAre("nobody ended"));
}

TEST_F(TouchTest, ASuspendCancelsEveryTouch) {
  auto box = add(*run.stage, "box", true);
  finger(TouchPhase::began, 0, 0, 1);
  finger(TouchPhase::began, 0, 0, 2);
  heard.clear();
  // Each of the two touches is cancelled on its own, so the box hears it twice. The clock then
  // stands still until the resume.
  run.suspend();
  EXPECT_THAT(heard, ElementsAre("box cancelled", "box cancelled"));
  EXPECT_EQ(run.touches->count(), 0);
  const double before = run.now;
  run.frame();
  EXPECT_EQ(run.now, before);
  run.resume();
  // The finger has to begin anew: its old touch ended with the suspend, so this move is heard by
  // no one.
  EXPECT_THAT(finger(TouchPhase::moved, 0, 0), ElementsAre());
}

}  // namespace
