#pragma once
// Plays as a small child does: taps, holds, drags and pinches with up to five fingers at once, out of the screen and
// into every animation, and now and then the tablet is put down. The same seed plays the same way.
//
//   const Census before(run);
//   Child(run, seed).play(300);
//   ...                                // back to where it began
//   EXPECT_EQ(whatIsStuck(run), "");
//   EXPECT_EQ(Census(run), before);

#include <algorithm>
#include <array>
#include <functional>
#include <optional>
#include <ostream>
#include <random>
#include <string>
#include <vector>

#include "engine/display/object.hpp"
#include "engine/graphics/texture.hpp"
#include "engine/run.hpp"
#include "engine/time/timers.hpp"
#include "engine/time/tweens.hpp"
#include "engine/touch/touch.hpp"
#include "lib/math/geometry.hpp"
#include "lib/touch/base_button.hpp"

/// Visits all objects that can be seen or touched, parents before their children.
inline void eachVisible(engine::DisplayObject& object, const std::function<void(engine::DisplayObject&)>& visit) {
  if (!object.visible() && !object.hitTestable()) return;
  visit(object);
  if (auto* group = dynamic_cast<engine::Group*>(&object))
    for (const auto& child : group->children()) eachVisible(*child, visit);
}

class Child {
 public:
  Child(engine::Run& run, unsigned seed) : run_(run), random_(seed) {}

  /// Plays so many gestures, and ends with all fingers off the screen. What they started may still be running.
  void play(int gestures) {
    for (; gestures > 0; --gestures) {
      const int kind = pick(100);
      if (kind < 35)
        begin(aim(), {}, 1 + pick(5));
      else if (kind < 45)
        tapTwice();
      else if (kind < 50)
        begin(aim(), {}, 20 + pick(60));
      else if (kind < 78)
        begin(aim(), way(between(30, 1000)), 2 + pick(20));
      else if (kind < 85)
        begin(aim(), way(3000), 2 + pick(10));
      else if (kind < 97)
        pinch();
      else
        putDown();
      for (int frames = pick(8) == 0 ? pick(30) : pick(6); frames > 0; --frames) frame();
    }
    while (std::ranges::any_of(fingers_, [](auto& finger) { return finger.has_value(); })) frame();
  }

 private:
  struct Stroke {
    engine::Point from, way;
    int frames, done = -1;
  };

  int pick(int count) { return static_cast<int>(random_() % count); }
  double between(double low, double high) { return low + (high - low) * pick(10'000) / 10'000; }
  engine::Point way(double length) { return lib::rotateAboutPoint({length, 0}, {}, between(0, 360)); }

  /// Returns a point on the screen, mostly on an object that listens to touches.
  engine::Point aim() {
    const auto screen = engine::Bounds::around({768, 1024}, run_.screen.visible);
    std::vector<engine::Bounds> boxes;
    eachVisible(*run_.stage, [&](auto& object) {
      if (object.template has<engine::TouchEvent>() && screen.contains(object.contentBounds().centre()))
        boxes.push_back(object.contentBounds());
    });
    const engine::Bounds box = boxes.empty() || pick(4) == 0 ? screen : boxes[pick(boxes.size())];
    return {std::clamp(between(box.xMin, box.xMax), screen.xMin, screen.xMax),
            std::clamp(between(box.yMin, box.yMax), screen.yMin, screen.yMax)};
  }

  /// Begins a stroke with the next finger that is free, and waits for one if need be.
  void begin(engine::Point from, engine::Point way, int frames) {
    while (std::ranges::all_of(fingers_, [](auto& finger) { return finger.has_value(); })) frame();
    *std::ranges::find(fingers_, false, &std::optional<Stroke>::has_value) = Stroke{from, way, frames};
  }

  void tapTwice() {
    const engine::Point at = aim();
    begin(at, {}, 1);
    for (int frames = 2 + pick(10); frames > 0; --frames) frame();
    begin(at, {}, 1);
  }

  void pinch() {
    const engine::Point centre = aim();
    for (int fingers = 2 + pick(4); fingers > 0; --fingers) {
      const engine::Point spread = way(between(0, 200));
      begin(centre + spread, lib::rotateAboutPoint(spread, {}, between(-60, 60)) * between(-1, 3), 5 + pick(20));
    }
  }

  /// Suspends the app for a frame. The fingers stay where they are, and go on afterwards.
  void putDown() {
    run_.suspend();
    frame();
    run_.resume();
  }

  void frame() {
    using enum engine::TouchPhase;
    for (size_t i = 0; i < fingers_.size(); ++i) {
      if (!fingers_[i]) continue;
      Stroke& stroke = *fingers_[i];
      const bool lifts = ++stroke.done > stroke.frames;
      const auto phase = stroke.done == 0 ? began : !lifts ? moved : pick(20) == 0 ? cancelled : ended;
      run_.touches->finger(i + 1, phase, stroke.from + stroke.way * std::min(1.0, double(stroke.done) / stroke.frames));
      if (lifts) fingers_[i].reset();
    }
    run_.frame();
  }

  engine::Run& run_;
  std::mt19937 random_;
  std::array<std::optional<Stroke>, 5> fingers_;
};

/// Counts what lives in a run. Two counts at the same place differ if something has leaked in between.
struct Census {
  explicit Census(const engine::Run& run)
      : objects(run.living.objects),
        listeners(run.living.listeners),
        timers(run.timers->count()),
        tweens(run.tweens->count()),
        textures(run.textures->totals().textures) {}
  int objects, listeners, timers, tweens, textures;

  bool operator==(const Census&) const = default;
  friend std::ostream& operator<<(std::ostream& out, const Census& c) {
    return out << c.objects << " objects, " << c.listeners << " listeners, " << c.timers << " timers, " << c.tweens
               << " tweens, " << c.textures << " textures";
  }
};

/// Lists what a screen at rest must not have: touches that are held, covers that are up and buttons that look pressed.
inline std::string whatIsStuck(engine::Run& run) {
  std::string stuck = run.touches->count() > 0 ? "a touch; " : "";
  eachVisible(*run.stage, [&](engine::DisplayObject& object) {
    if (object.name == "screen_cover" || object.name == "blocker" || object.name == "curtain")
      stuck += object.name + "; ";
    for (const char* kind : {"button", "kvt_button"})
      if (auto* button = static_cast<lib::BaseButton*>(lib::Component::get(kind, object)); button && button->pressed())
        stuck += "the button " + object.name + "; ";
  });
  return stuck;
}
