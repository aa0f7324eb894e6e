/*
 * Runs a small scene in which a duck strolls through a passing winter landscape, eats fish, obeys
 * swipes and sleeps at night. In each frame a behaviour tree picks one deed, unless the last one
 * is still being performed, and then the landscape takes over the duck's direction and speed.
 * Deeds of a set length go through `perform`, which holds the tree back until a timer ends;
 * walking and sleeping are chosen anew in every frame and so must bear being repeated. The deeds
 * and the tests of the tree meet in a few shared members: the hole, the night, the playing
 * animation and the time since the last rest.
 */
#include "blocks.hpp"

#include "app/character/spine_animation.hpp"
#include "app/games/clock.hpp"
#include "app/games/endless_moving.hpp"
#include "app/games/left_right_motion.hpp"
#include "app/games/score.hpp"
#include "app/screens/loading.hpp"
#include "engine/run.hpp"
#include "lib/app.hpp"
#include "lib/core/random.hpp"
#include "lib/game/behaviour_tree.hpp"
#include "lib/graphics/color.hpp"
#include "lib/graphics/display_ext.hpp"
#include "lib/graphics/images.hpp"
#include "lib/sound/sound_set.hpp"
#include "lib/touch/endless_moving.hpp"
#include "lib/touch/swipe_recogniser.hpp"

namespace scenes {

using app::LeftRightMotion;
using engine::Easing, engine::Point;
using lib::Gesture;

namespace {

constexpr double pace = 3.5, dayLength = 60000;
constexpr engine::Color twilight{0.63, 0.7, 0.94};
constexpr double reach = 205;  // from the duck's feet to its beak when it eats

// A selector tries its children in order, so the order is the priority: a swipe comes before the
// night, and fish before tiredness. In a condition `name` is the test and `func` the deed; in a
// filter `func` is a test. These names must match the keys of `tests` and `deeds` in the
// constructor. "IsAtFish" uses the hole without a check and therefore has to stay below the filter
// "SeesFish", which fails when there is none.
constexpr const char* mind = R"({"title": "A duck's day", "nodes": [{"type": "Start", "id": "__start__", "children": [
  {"type": "Selector", "id": "decide", "children": [
    {"type": "Condition", "id": "called", "name": "IsCalled", "func": "Obey"},
    {"type": "Condition", "id": "night", "name": "IsNight", "func": "Sleep"},
    {"type": "Filter", "id": "hungry", "func": "SeesFish", "children": [
      {"type": "Selector", "id": "fish", "children": [
        {"type": "Condition", "id": "there", "name": "IsAtFish", "func": "Eat"},
        {"type": "Action", "id": "go", "func": "Walk"}]}]},
    {"type": "Condition", "id": "tired", "name": "IsTired", "func": "Rest"},
    {"type": "Action", "id": "stroll", "func": "Walk"}]}]}]})";

/// Returns the height on the screen at which the duck walks.
double ground() { return lib::app().screen.b - 398; }

// `top` is the strip's upper edge; half the height is added because the position is that of its
// middle.
std::shared_ptr<app::EndlessMoving> addStrip(lib::Context& owner, engine::Group& view, const std::string& name,
                                             double top) {
  const auto strip =
      view.add<app::EndlessMoving>(owner, "assets/images/scene/game/" + name + ".png", app::EndlessMoving::Options{});
  strip->name = name;
  strip->setPosition(lib::app().screen.cx, top + strip->height() / 2);
  return strip;
}

}  // namespace

// Its callbacks hold `this`, so it must stay at one address for its whole life.
class DuckWalk {
 public:
  DuckWalk(lib::Context& owner, engine::Group& view);

 private:
  void addClouds();
  void addDuck();
  /// Opens a hole in the ice, out of which a fish looks.
  void openHole();
  void closeHole();
  /// Returns how far the duck has still to go to the fish; it is negative if the fish is behind it.
  double wayToFish() const { return (hole_->x() - duck_->x()) * walk_->getMoveDir() - reach; }

  /// Plays an animation over and over, unless it plays already.
  void play(const std::string& animation);
  /// Plays an animation once. The duck thinks again when it is over.
  void perform(const std::string& animation, double time);

  // What the duck can do.
  void stroll();
  void obey();
  void eat();
  void rest(double time);
  void hop(double turn);
  void sleep();
  void wakeUp();

  lib::Context& owner_;
  engine::Group& view_;
  const lib::SoundSet sounds_{"level_"};
  const lib::BehaviourTree mind_;
  lib::SwipeRecogniser swipes_;
  std::shared_ptr<app::EndlessMoving> hills_, path_;
  std::shared_ptr<engine::Group> duck_, body_;  // the body hops and turns over inside the duck
  std::shared_ptr<app::SpineAnimation> spine_;
  // Points to the component that `addDuck` puts on the duck; the frame callback needs it set.
  LeftRightMotion* walk_ = nullptr;
  std::shared_ptr<engine::Group> hole_;  // null while there is no fish
  std::shared_ptr<engine::Rectangle> dusk_;
  std::shared_ptr<app::Clock> clock_;
  std::shared_ptr<app::Score> score_;
  engine::TimerRef snoring_;
  // The animation started last. `play` compares with it, and `sleep` takes it as the sign that the
  // duck sleeps already.
  std::string playing_;
  double strolled_ = 0;  // ms since the last rest
  // While `busy_` is set, the tree doesn't run and taps on the duck do nothing. `night_` lasts
  // from the end of the clock's time until `wakeUp`.
  bool busy_ = false, night_ = false;
  // Declared last and so destroyed first, before the members that its callback uses.
  engine::ScopedSubscription frames_;
};

// Adds the parts from back to front: the dusk covers landscape and duck, but not the clock and the
// score added after it. `openHole` has to follow `addDuck`, since it measures from the duck and
// inserts the hole below it. The tests may mention `swipes_`, which is initialised after `mind_`,
// because they look at it only when they are called.
DuckWalk::DuckWalk(lib::Context& owner, engine::Group& view)
    : owner_(owner),
      view_(view),
      mind_(*engine::parseJson(mind), {.tests = {{"IsCalled", [this] { return !swipes_.gestureResult().empty(); }},
                                                 {"IsNight", [this] { return night_; }},
                                                 {"SeesFish", [this] { return hole_ && wayToFish() > -60; }},
                                                 {"IsAtFish", [this] { return wayToFish() < 10; }},
                                                 {"IsTired", [this] { return strolled_ > 7000; }}},
                                       .deeds = {{"Obey", [this] { obey(); }},
                                                 {"Sleep", [this] { sleep(); }},
                                                 {"Eat", [this] { eat(); }},
                                                 {"Rest", [this] { rest(3200); }},
                                                 {"Walk", [this] { stroll(); }}}}),
      swipes_(owner, {.openGestureTail = lib::SwipeRecogniser::Tail::bright}) {
  lib::addFullScreenBackground(view, "assets/images/scene/game/sky.jpg")->setColor(twilight);
  addClouds();
  hills_ = addStrip(owner, view, "snow_hills", ground() - 780);
  path_ = addStrip(owner, view, "snow_path", ground() - 375);
  path_->onUpdate = [this](double way) {
    if (!hole_) return;
    // The hole is no part of the strip, so it is moved along by hand to stay at its place on the
    // path.
    hole_->translate(way, 0);
    if (!lib::isOnScreen(*hole_)) closeHole();
  };
  addDuck();
  dusk_ = lib::addFullScreenColorBackground(view, lib::hexColor("#243063"));
  dusk_->setAlpha(0);
  clock_ = view.add<app::Clock>(owner, dayLength);
  clock_->timesUp([this] { night_ = score_->over = true; });
  clock_->start();
  score_ = view.add<app::Score>(owner, 1);
  openHole();
  frames_ = owner_.eachFrame([this](double milliseconds) {
    // Counts on while the duck eats, hops or sleeps; only `rest` sets it back. After a long night
    // the duck is therefore soon tired.
    strolled_ += milliseconds;
    if (!busy_) mind_.run();
    // The landscape passes by as fast as the duck walks.
    path_->dir = hills_->dir = -walk_->getMoveDir();
    path_->speed = walk_->getMoveSpeed();
    // A quarter of the speed makes the hills look far away: 0.875 when the path moves at 3.5.
    hills_->speed = path_->speed / 4;
  });
}

void DuckWalk::addClouds() {
  const auto& screen = lib::app().screen;
  constexpr double gap = 1120, height = 330;
  // Adds rows upwards until one would come within 200 units of the top, so a taller screen gets
  // more of them.
  for (int row = 0; ground() - 1020 - row * height > screen.t + 200; ++row) {
    const auto clouds = view_.add<engine::Group>();
    // Covers the width and one gap more. For a width of 1536 that makes three places, at 0, 1120
    // and 2240.
    for (int i = 0; i * gap < screen.rw + gap; ++i) {
      // Shifts the choice by two pictures a row: the first row begins with 1, 2, 3 and the next
      // with 3, 4, 1. Odd rows also start 560 units further right, half a gap, so that clouds
      // don't stand in columns.
      const std::string file = "assets/images/scene/home/yun-0" + std::to_string((i + 2 * row) % 4 + 1) + ".png";
      const auto place = clouds->add<engine::Group>();
      place->setPosition(screen.l + (row % 2 ? 760 : 200) + i * gap, ground() - 1020 - row * height + 40 * (i % 3));
      place->add<engine::Rectangle>(0, 0, gap, 1)->setAlpha(0);  // keeps the next one away
      const auto cloud = lib::app().images->newImageRect(*place, file);
      cloud->setScale(0.7 + 0.1 * row);
      cloud->setColor(twilight);
    }
    // Higher rows have larger clouds and move faster. They drift one way, whichever way the duck
    // walks.
    lib::Component::add<lib::EndlessMoving>(*clouds, {.context = &owner_, .direction = -1, .speed = 0.4 + 0.1 * row});
  }
}

void DuckWalk::addDuck() {
  const auto& screen = lib::app().screen;
  duck_ = view_.add<engine::Group>();
  duck_->name = "duck";
  duck_->setPosition(screen.cx, ground());
  // Belongs to the duck and not to its body, so it stays on the ground during a hop.
  const auto shadow = duck_->add<engine::Circle>(0, 4, 150);
  shadow->setYScale(0.14);
  shadow->setColor({0.2, 0.28, 0.5, 0.25});
  body_ = duck_->add<engine::Group>();
  // The body's origin lies 260 above the feet, and the animation is moved down by the same 260.
  // The feet thus stay at the duck's origin, while a somersault turns about the middle of the body
  // instead of the feet.
  body_->setY(-260);
  spine_ = body_->add<app::SpineAnimation>("duck/duck");
  spine_->setY(260);
  spine_->mixAll(150);
  walk_ = &lib::Component::add<LeftRightMotion>(
      *duck_, {.context = &owner_,
               .isArrivedRightEdge = [this] { return duck_->x() > lib::app().screen.r - 340; },
               .isArrivedLeftEdge = [this] { return duck_->x() < lib::app().screen.l + 340; }});
  duck_->listen<engine::TouchEvent>([this](const engine::TouchEvent& touch) {
    if (touch.phase != engine::TouchPhase::began || busy_) return false;
    lib::app().sounds->play("level_squeak");
    if (night_)
      wakeUp();
    else
      hop(0);
    return false;
  });
}

void DuckWalk::openHole() {
  const auto& screen = lib::app().screen;
  double x = 0;
  // Draws places at least 200 units from the screen's sides until one is 350 or more from the
  // duck. The range must be wider than the 700 units that the duck can block; a width of 1536
  // leaves 1136.
  do x = screen.l + 200 + lib::randomReal() * (screen.rw - 400);
  while (std::abs(x - duck_->x()) < 350);
  hole_ = std::make_shared<engine::Group>();
  hole_->name = "hole";
  view_.insertBelow(*duck_, hole_);
  hole_->setPosition(x, ground() + 40);
  lib::app().images->newImageRect(*hole_, "assets/images/scene/game/ice_hole.png");
  const auto above = hole_->add<engine::Container>(240, 260);  // hides the fish below the water
  above->setY(-126);
  const auto fish = above->add<app::SpineAnimation>("duck/duck_fish2");
  fish->play(0, "swim", {.loop = true});
  fish->setScale(1.8);
  fish->setRotation(-80);
  fish->setY(230);
  owner_.transMgr.from(*hole_, {.time = 500, .easing = Easing::outElastic, .xScale = 0.1, .yScale = 0.1});
  // The delay lets the ice open a little before the fish comes up; the hole itself needs 500 ms.
  owner_.transMgr.to(*fish, {.time = 800, .delay = 300, .easing = Easing::outElastic, .y = 90});
}

void DuckWalk::closeHole() {
  // There must be a hole, so callers check first. The member is cleared at once, and "SeesFish"
  // fails from then on. Each closing starts one timer and each timer opens one hole, so there are
  // never two.
  std::exchange(hole_, nullptr)->remove();
  owner_.timerMgr.setTimeout(1200, [this] { openHole(); });
}

void DuckWalk::play(const std::string& animation) {
  // Stores the new name and compares the old one in one step. `stroll` calls this in every frame,
  // and without the comparison the animation would start over each time.
  if (std::exchange(playing_, animation) != animation) spine_->play(0, animation, {.loop = true});
}

// Must not be called while the duck is busy: the earlier timer would then clear the flag in the
// middle of the new deed. The tree and the touch listener both check for this.
void DuckWalk::perform(const std::string& animation, double time) {
  busy_ = true;
  play(animation);
  owner_.timerMgr.setTimeout(time, [this] { busy_ = false; });
}

void DuckWalk::stroll() {
  play("walk");
  // Set every time, as resting, eating and sleeping all stop the walk.
  walk_->setMoveSpeed(pace);
}

void DuckWalk::rest(double time) {
  walk_->noMove();
  perform("stand", time);
  strolled_ = 0;
}

void DuckWalk::obey() {
  // The list can't be empty here, since "IsCalled" has just tested it. Swipes made while the duck
  // was busy pile up, and only the last one counts. Clearing the list keeps it from being obeyed
  // again in the next frame.
  const Gesture swipe = swipes_.gestureResult().back();
  swipes_.clearResultList();
  // At night any swipe just wakes the duck; its direction is ignored.
  if (night_) return wakeUp();
  using enum Gesture;
  // The tests aren't exclusive: a swipe to the upper left turns the duck and then makes it hop as
  // well.
  if (swipe == left || swipe == leftUp || swipe == leftDown) walk_->turnDir(-1);
  if (swipe == right || swipe == rightUp || swipe == rightDown) walk_->turnDir(1);
  if (swipe == up || swipe == leftUp || swipe == rightUp) hop(0);
  if (swipe == down) rest(1600);
  if (swipe == CW) hop(360);
  if (swipe == CCW) hop(-360);
}

// Takes the turn in degrees, 0 for a plain hop. It doesn't stop the walk, so a walking duck moves
// on through the air, while one just woken hops on the spot.
void DuckWalk::hop(double turn) {
  const double time = turn == 0 ? 300 : 400, height = turn == 0 ? 220 : 380;
  lib::app().sounds->play(turn == 0 ? "level_boing" : "level_whee");
  // Covers the way up and down with 20 ms to spare: 620 ms for a plain hop and 820 ms for a
  // somersault.
  perform("flap", 2 * time + 20);
  // The same height as `addDuck` gives the body; the two must agree, or the duck would land above
  // or below the ground.
  const double home = -260;
  owner_.transMgr.to(*body_, {.time = time, .easing = Easing::outQuad, .y = home - height});
  owner_.transMgr.to(*body_, {.time = time, .delay = time, .easing = Easing::inCubic, .y = home});
  if (turn == 0) return;
  // Seen in a mirror, a circle runs the other way.
  owner_.transMgr.to(*body_, {.time = 2 * time, .rotation = turn * walk_->getMoveDir(), .onComplete = [](auto& body) {
                                // The next somersault must start from 0 again; from 360 to 360
                                // there would be nothing to turn.
                                body.setRotation(0);
                              }});
}

// Reached while the way to the fish is between -60 and 10. With the hole 210 units ahead it is 210
// - 205 = 5, so the beak meets the fish.
void DuckWalk::eat() {
  walk_->noMove();
  perform("eat", 800);
  // The fish vanishes 220 ms into the bite. The next one comes 1200 ms later, when these 800 ms
  // are long over.
  owner_.timerMgr.setTimeout(220, [this] {
    if (!hole_) return;
    lib::app().sounds->play("level_pop");
    score_->add();
    closeHole();
  });
}

void DuckWalk::sleep() {
  // The tree chooses this deed in every frame of the night, but only the first call may start the
  // dusk and the snoring.
  if (playing_ == "sleep") return;
  walk_->noMove();
  play("sleep");
  owner_.transMgr.to(*dusk_, {.time = 1500, .alpha = 0.45});
  snoring_ = owner_.timerMgr.setInterval(1400, [this] {
    // The letters belong to the view and not to the duck, so the place beside its head is
    // converted first. Each rises for 2600 ms and a new one comes every 1400, so two can be seen
    // at once; each removes itself at the end.
    const Point head = duck_->toContent({190, -330});
    const auto letter = view_.add<engine::Text>("z", head.x, head.y, engine::Font::app, 80);
    owner_.transMgr.to(*letter, {.time = 2600,
                                 .x = head.x + 60,
                                 .y = head.y - 300,
                                 .xScale = 2,
                                 .yScale = 2,
                                 .alpha = 0,
                                 .onComplete = [](auto& gone) { gone.remove(); }});
  });
}

void DuckWalk::wakeUp() {
  owner_.timerMgr.clearTimer(snoring_);
  owner_.transMgr.to(*dusk_, {.time = 600, .alpha = 0});
  clock_->reset();
  // The night must end here, or the tree would send the duck back to sleep right after the hop.
  // The hop also replaces "sleep" as the playing animation, so that the next night starts
  // properly.
  night_ = score_->over = false;
  hop(0);
}

void BlocksScene::onCreate() {
  // Builds the walk in place, as its callbacks keep its address. The loading screen is taken away
  // only after this.
  walk_.emplace(*this, view());
  sndMgr->startCommonBg();
  app::Loading::destroy();
}

}  // namespace scenes
