// What a frame costs.

#include <GLES3/gl3.h>
#include <SDL.h>

#include <cmath>
#include <vector>

#include "bench.hpp"
#include "engine/display/shapes.hpp"
#include "engine/graphics/texture.hpp"
#include "engine/time/timers.hpp"
#include "engine/time/tweens.hpp"

namespace {

using namespace engine;

constexpr int side = 128;

/// A ball with a soft edge.
Picture ball() {
  Picture picture{side, side, {}};
  for (int y = 0; y < side; ++y)
    for (int x = 0; x < side; ++x) {
      const double alpha = std::clamp(62 - std::hypot(x - 63.5, y - 63.5), 0.0, 1.0);
      for (int value : {2 * x, 2 * y, 160, 255}) picture.pixels.push_back(std::lround(value * alpha));
    }
  return picture;
}

/// Where the i-th of many stands after some frames.
Point placeOf(int i, int frame = 0) { return {double((i * 389 + frame * 3) % 1536), double((i * 683 + frame) % 2048)}; }
double angleOf(int i) { return i * 37 + 0.5; }

std::vector<std::shared_ptr<Image>> scatter(Group& group, int count, double size = side) {
  const TextureRef texture = run().textures->make(ball());
  std::vector<std::shared_ptr<Image>> images;
  for (int i = 0; i < count; ++i) {
    auto& image = images.emplace_back(group.add<Image>(texture, Size{size, size}));
    image->setPosition(placeOf(i));
    image->setRotation(angleOf(i));
    image->setAlpha(0.5);
  }
  return images;
}

struct Swarm {
  Run run{bench::tablet()};
  std::vector<std::shared_ptr<Image>> images = scatter(*run.stage, 1000);
  int frame = 0;
  void move() {
    ++frame;
    for (int i = 0; auto& image : images) image->setPosition(placeOf(i++, frame));
  }
};

}  // namespace

FIGURE(engine_moving_1000_ms, "ms") {
  Swarm swarm;
  return bench::frameTime(swarm.run, [&] { swarm.move(); });
}

FIGURE(engine_still_1000_ms, "ms") {
  Run run(bench::tablet());
  for (int i = 0; i < 10; ++i) {
    auto outer = run.stage->add<Group>();
    for (int k = 0; k < 10; ++k) scatter(*outer->add<Group>(), 10, 32);
  }
  return bench::frameTime(run);
}

FIGURE(engine_one_of_10000_ms, "ms") {
  Run run(bench::tablet());
  const auto images = scatter(*run.stage, 10000, 16);
  return bench::frameTime(run, [&] { images[5000]->translate(1, 0); });
}

FIGURE(engine_bounds_100_ms, "ms") {
  Run run(bench::tablet());
  auto group = run.stage->add<Group>();
  const auto images = scatter(*group, 1000);
  int moves = 0;
  return bench::medianTime([&] {
    for (int i = 0; i < 100; ++i, ++moves) {
      images[moves * 7 % 1000]->setPosition(placeOf(moves, moves));
      if (group->contentBounds().empty()) throw Error("The group has no box");
    }
  });
}

FIGURE(engine_slots_50_ms, "ms") {
  Run run(bench::tablet());
  std::vector<std::shared_ptr<Image>> slots;
  for (int i = 0; i < 50; ++i)
    for (auto& slot : scatter(*run.stage->add<Group>(), 12, 32)) slots.push_back(slot);
  const bench::Work reorder = [&] {
    for (auto& slot : slots) slot->parent()->insert(slot);
  };
  const double time = bench::frameTime(run, reorder);
  if (bench::allocations([&] { reorder(), bench::frame(run); })) throw Error("It allocates");
  return time;
}

FIGURE(engine_time_2000_ms, "ms") {
  Run run(bench::tablet());
  for (auto& image : scatter(*run.stage, 1000, 16)) {
    run.tweens->to(*image, {.time = 60000, .easing = Easing::outQuad, .x = 768, .y = 1024});
    run.timers->start(
        17, [](Timer&) {}, -1);
  }
  return bench::frameTime(run);
}
