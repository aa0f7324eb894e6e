#pragma once
// Plays the app as someone does who knows only what the screen shows. Every call plays the frames that it needs, and
// throws when something that it looks for does not come. It needs no test framework, so the benchmarks use it too.
//
//   Finger finger(run);
//   finger.tapOn("moon");
//   finger.waitFor("course-1");

#include <functional>
#include <stdexcept>
#include <string>

#include "engine/run.hpp"
#include "engine/touch/touch.hpp"
#include "player/find.hpp"

class Finger {
 public:
  using Point = engine::Point;
  using Phase = engine::TouchPhase;
  static constexpr double ordinaryFrame = 1000 / engine::Run::framesPerSecond;  // ms

  explicit Finger(engine::Run& run) : run_(run) {}

  /// Plays one frame of so many ms. Replace it to measure or to look at every frame.
  std::function<void(double)> frame = [this](double milliseconds) { run_.frame(milliseconds); };
  /// Waiting goes in frames of this length, in ms.
  double waitingFrame = 50;

  /// Returns the topmost object of that path on the screen, or null.
  engine::DisplayObject* shown(const std::string& path) const { return player::findVisible(*run_.stage, path); }
  engine::DisplayObject& find(const std::string& path) const {
    if (auto* object = shown(path)) return *object;
    throw std::runtime_error("no \"" + path + "\" is shown");
  }

  void wait(double milliseconds) {
    for (; milliseconds > 0; milliseconds -= waitingFrame) frame(waitingFrame);
  }
  /// Plays so many ordinary frames.
  void waitFrames(int count) {
    for (int i = 0; i < count; ++i) frame(ordinaryFrame);
  }
  /// Plays ordinary frames until the condition holds. `what` names it for the error after `limit` ms.
  void waitUntil(const std::string& what, const std::function<bool()>& condition, double limit = 10'000) {
    for (const double end = run_.now + limit; !condition(); frame(ordinaryFrame))
      if (run_.now >= end) throw std::runtime_error("waited in vain for " + what);
  }
  void waitFor(const std::string& path) {
    waitUntil('"' + path + '"', [&] { return shown(path); });
  }

  /// Sends one touch event and plays one frame.
  void touch(Phase phase, Point at, int finger = 1) {
    run_.touches->finger(finger, phase, at);
    frame(ordinaryFrame);
  }
  void tap(Point at, int finger = 1) {
    touch(Phase::began, at, finger);
    touch(Phase::ended, at, finger);
  }
  void tapOn(const std::string& path) { tap(player::boxOnScreen(find(path)).centre()); }
  /// Puts a finger down and lifts it before the next frame, which lasts `waitingFrame` ms.
  void quickTap(Point at) {
    run_.touches->finger(1, Phase::began, at);
    run_.touches->finger(1, Phase::ended, at);
    frame(waitingFrame);
  }

 private:
  engine::Run& run_;
};
