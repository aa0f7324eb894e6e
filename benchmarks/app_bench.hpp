#pragma once
// What the figures of the app's screens share.

#include <algorithm>
#include <nlohmann/json.hpp>
#include <string>
#include <utility>
#include <vector>

#include "app/character/draw_config.hpp"
#include "app/screens/my_scene.hpp"
#include "app/works/works.hpp"
#include "bench.hpp"
#include "finger.hpp"
#include "lib/app.hpp"
#include "lib/files/data.hpp"
#include "lib/graphics/images.hpp"
#include "sample_work.hpp"

namespace bench {

/// Returns the median time by the clock on the wall from `gotoScene` to the scene's first drawn frame, the driver's
/// time included. `goElsewhere` comes before each round and does not count.
inline double openingTime(const app::SceneInfo& scene, int rounds, const Work& goElsewhere) {
  return medianOf(rounds, [&] {
    goElsewhere();
    return wallTime([&] {
      app::gotoScene(scene);
      frame(engine::run());
    });
  });
}

/// Returns the time of every frame that a finger plays during `play`. All its frames have the ordinary length then.
inline std::vector<double> frameTimes(Finger& finger, const Work& play) {
  std::vector<double> times;
  const auto unmeasured = std::exchange(finger.frame, [&](double) { times.push_back(timeOfFrame(engine::run())); });
  const double waitingFrame = std::exchange(finger.waitingFrame, Finger::ordinaryFrame);
  play();
  finger.frame = unmeasured;
  finger.waitingFrame = waitingFrame;
  return times;
}

/// Returns the time of the longest frame that a finger plays during `play`.
inline double worstFrame(Finger& finger, const Work& play) { return std::ranges::max(frameTimes(finger, play)); }

/// Puts a finger down, moves it in equal steps and lifts it with the last one. That takes `steps` + 1 frames.
inline void swipe(Finger& finger, engine::Point from, engine::Point to, int steps) {
  using enum engine::TouchPhase;
  finger.touch(began, from);
  for (int i = 1; i < steps; ++i) finger.touch(moved, from + (to - from) * (double(i) / steps));
  finger.touch(ended, to);
}

/// Makes the samples of these courses the child's saved works.
inline void saveSampleWorks(const std::vector<std::string>& courseKeys) {
  engine::Json works;
  for (const std::string& key : courseKeys) works.push_back({{"name", app::Work::at(sampleWork(key)).name}});
  if (!lib::Data::save("saved.data", works)) throw engine::Error("Cannot list the works");
}

/// Returns the full name of the drawn face whose main piece has the most pixels.
inline std::string largestFace() {
  const auto area = [](const std::string& name) {
    const auto size = lib::app().images->getImageInfo("assets/spine/shape/face/" + name + "/images/main.png").value();
    return size.width * size.height;
  };
  return "face/" + std::ranges::max(app::drawConfig().partsList(app::PartType::face), {}, area);
}

}  // namespace bench
