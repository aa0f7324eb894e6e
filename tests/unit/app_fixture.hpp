#pragma once
// A fresh run and app without a window, and fingers to play them with. An unhandled error fails the test.

#include <gtest/gtest.h>

#include <algorithm>
#include <chrono>
#include <cmath>
#include <stdexcept>
#include <string>
#include <thread>
#include <utility>
#include <vector>

#include "app/sounds.hpp"
#include "engine/display/text.hpp"
#include "engine/run.hpp"
#include "engine/touch/touch.hpp"
#include "lib/app.hpp"
#include "player/find.hpp"

class AppFixture : public testing::Test {
 protected:
  static constexpr double frameTime = 1000 / engine::Run::framesPerSecond;
#ifdef __SANITIZE_THREAD__
  static constexpr bool underThreadSanitizer = true;
#else
  static constexpr bool underThreadSanitizer = false;
#endif

  explicit AppFixture(engine::RunOptions options = {.windowless = true, .width = 96, .height = 128, .seed = 1})
      : run(watched(std::move(options))) {
    // Else thousands of frames could pass before a job has begun.
    if (underThreadSanitizer)
      run.events.listen<engine::FrameEvent>([](auto&) { std::this_thread::sleep_for(std::chrono::milliseconds(4)); });
    run.events.listen<engine::UnhandledError>([this](auto& error) { errors.push_back(error.message); });
    app::setUpSounds();
  }
  ~AppFixture() override {
    for (const auto& error : errors) ADD_FAILURE() << "Unhandled error: " << error;
  }

  /// Under the thread sanitizer frames go on while jobs run, as with a window, so that it sees all that can happen at
  /// once.
  static engine::RunOptions watched(engine::RunOptions options) {
    options.jobsTakeTime = underThreadSanitizer;
    return options;
  }

  /// Plays as many ordinary frames as it takes for that time to pass.
  void wait(double milliseconds) {
    for (double frames = std::ceil(milliseconds / frameTime - 1e-6); frames > 0; --frames) run.frame();
  }
  /// Lets time pass in frames of `longFrame` ms, which takes less processor time than `wait`.
  void pass(double milliseconds) {
    for (; milliseconds > 0; milliseconds -= longFrame) run.frame(std::min(milliseconds, longFrame));
  }

  /// Plays frames until the condition holds, and returns false when it does not within that many ms.
  template <class F>
  [[nodiscard]] bool waitUntil(F condition, double milliseconds) {
    for (const double end = run.now + milliseconds; !condition(); run.frame())
      if (run.now >= end) return false;
    return true;
  }
  /// Waits until a curtain has come and gone.
  void waitForCurtain() {
    ASSERT_TRUE(waitUntil([this] { return shown("curtain"); }, 3000));
    ASSERT_TRUE(waitUntil([this] { return !shown("curtain"); }, 5000));
  }

  // Each of these four sends one touch event and plays one frame.
  void down(engine::Point at, int finger = 1) { touch(engine::TouchPhase::began, at, finger); }
  void move(engine::Point to, int finger = 1) { touch(engine::TouchPhase::moved, to, finger); }
  void up(engine::Point at, int finger = 1) { touch(engine::TouchPhase::ended, at, finger); }
  void touch(engine::TouchPhase phase, engine::Point at, int finger = 1) {
    run.touches->finger(finger, phase, at);
    run.frame();
  }

  void tap(engine::Point at) {
    down(at);
    up(at);
  }
  /// Moves a finger that is down already, in equal steps of one frame each.
  void glide(engine::Point from, engine::Point to, int frames = 10, int finger = 1) {
    for (int i = 1; i <= frames; ++i) move(from + (to - from) * (double(i) / frames), finger);
  }
  void drag(engine::Point from, engine::Point to, int frames = 10) {
    down(from);
    glide(from, to, frames);
    up(to);
  }

  /// Returns the topmost object of that name that is visible and at least partly on the screen, or null.
  engine::DisplayObject* shown(const std::string& path) { return player::findVisible(*run.stage, path); }
  /// Returns what `shown` finds. Without it, the exception ends this test alone.
  engine::DisplayObject& find(const std::string& path) {
    if (auto* object = shown(path)) return *object;
    throw std::runtime_error("no \"" + path + "\" is shown");
  }
  /// Returns the text of the label that `shown` finds, or an empty text when there is none.
  std::string textOf(const std::string& path) {
    const auto* label = dynamic_cast<engine::Text*>(shown(path));
    return label ? label->text() : "";
  }
  void tapOn(const std::string& path) { tap(player::boxOnScreen(find(path)).centre()); }

  double longFrame = 100;
  std::vector<std::string> errors;  // the unhandled errors; a test that expects some takes them out
  engine::Run run;
  lib::App app;
};
