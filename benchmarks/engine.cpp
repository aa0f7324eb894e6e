// What a frame of the engine costs, without the app.

#include <SDL.h>

#include <algorithm>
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

/// Returns the picture of a ball with a soft edge.
Picture ball() {
  Picture picture{side, side, {}};
  for (int y = 0; y < side; ++y)
    for (int x = 0; x < side; ++x) {
      const double alpha = std::clamp(62 - std::hypot(x - 63.5, y - 63.5), 0.0, 1.0);
      for (int value : {2 * x, 2 * y, 160, 255}) picture.pixels.push_back(std::lround(value * alpha));
    }
  return picture;
}

/// Returns where the i-th of many objects stands after some frames.
Point placeOf(int i, int frame = 0) { return {double((i * 389 + frame * 3) % 1536), double((i * 683 + frame) % 2048)}; }
double angleOf(int i) { return i * 37 + 0.5; }

std::vector<std::shared_ptr<Image>> scatter(Group& group, const TextureRef& texture, int count, double size = side) {
  std::vector<std::shared_ptr<Image>> images;
  for (int i = 0; i < count; ++i) {
    auto& image = images.emplace_back(group.add<Image>(texture, Size{size, size}));
    image->setPosition(placeOf(i));
    image->setRotation(angleOf(i));
    image->setAlpha(0.5);
  }
  return images;
}

/// A thousand half-transparent pictures that all move in every frame.
struct Swarm {
  Run run{bench::tablet()};
  std::vector<std::shared_ptr<Image>> images = scatter(*run.stage, run.textures->make(ball()), 1000);
  int frame = 0;
  void move() {
    ++frame;
    for (int i = 0; auto& image : images) image->setPosition(placeOf(i++, frame));
  }
};

/// The same swarm, drawn by SDL's own renderer.
class Rival {
 public:
  Rival() {
    SDL_SetHintWithPriority(SDL_HINT_VIDEODRIVER, "offscreen", SDL_HINT_OVERRIDE);
    SDL_SetHint(SDL_HINT_RENDER_DRIVER, "opengl");
    SDL_SetHint(SDL_HINT_RENDER_BATCHING, "1");  // naming a driver turns it off
    SDL_SetHint(SDL_HINT_RENDER_SCALE_QUALITY, "linear");
    SDL_Init(SDL_INIT_VIDEO);
    SDL_CreateWindowAndRenderer(bench::tablet().width, bench::tablet().height, 0, &window_, &renderer_);
    SDL_RendererInfo info;
    if (SDL_GetRendererInfo(renderer_, &info) || info.name != std::string("opengl")) throw Error("SDL has no OpenGL");
    texture_ = SDL_CreateTexture(renderer_, SDL_PIXELFORMAT_RGBA32, SDL_TEXTUREACCESS_STATIC, side, side);
    SDL_UpdateTexture(texture_, nullptr, ball().pixels.data(), side * 4);
    const auto one = SDL_BLENDFACTOR_ONE, rest = SDL_BLENDFACTOR_ONE_MINUS_SRC_ALPHA;
    const auto add = SDL_BLENDOPERATION_ADD;
    SDL_SetTextureBlendMode(texture_, SDL_ComposeCustomBlendMode(one, rest, add, one, rest, add));
    SDL_SetTextureColorMod(texture_, 128, 128, 128);
    SDL_SetTextureAlphaMod(texture_, 128);
  }
  ~Rival() {
    SDL_DestroyRenderer(renderer_);
    SDL_DestroyWindow(window_);
    SDL_Quit();
  }

  void frame() {
    const float ratio = bench::tablet().width / Screen::contentWidth, size = side * ratio;
    ++frame_;
    SDL_RenderClear(renderer_);
    for (int i = 0; i < 1000; ++i) {
      const Point middle = placeOf(i, frame_) * ratio;
      const SDL_FRect box{float(middle.x - size / 2), float(middle.y - size / 2), size, size};
      SDL_RenderCopyExF(renderer_, texture_, nullptr, &box, angleOf(i), nullptr, SDL_FLIP_NONE);
    }
    SDL_RenderPresent(renderer_);
    const SDL_Rect corner{0, 0, 1, 1};
    Uint32 pixel;
    SDL_RenderReadPixels(renderer_, &corner, SDL_PIXELFORMAT_RGBA32, &pixel, 4);
  }

 private:
  SDL_Window* window_ = nullptr;
  SDL_Renderer* renderer_ = nullptr;
  SDL_Texture* texture_ = nullptr;
  int frame_ = 0;
};

/// Returns the time of our frame as a multiple of the rival's. They take turns, and the best round of each counts.
double rivalRatio(clockid_t clock) {
  const auto round = [&](const bench::Work& frame) {
    return bench::medianOf(25, [&] { return bench::wholeTime(frame, clock); });
  };
  double ours = HUGE_VAL, theirs = HUGE_VAL;
  for (int i = 0; i < 4; ++i) {
    {
      Swarm swarm;
      const auto frame = [&] {
        swarm.move();
        bench::frame(swarm.run);
      };
      ours = std::min(ours, round(frame));
    }
    Rival rival;
    theirs = std::min(theirs, round([&] { rival.frame(); }));
  }
  return ours / theirs;
}

}  // namespace

/// The loop's thread, with the driver's share of it, against SDL's own renderer.
FIGURE(engine_rival_ratio, "times") { return rivalRatio(CLOCK_THREAD_CPUTIME_ID); }

/// The same with all threads counted: without a graphics card, the driver's threads fill the pixels.
FIGURE(engine_rival_all_threads_ratio, "times") { return rivalRatio(CLOCK_PROCESS_CPUTIME_ID); }

FIGURE(engine_first_picture_ms, "ms") { return bench::timeToPicture("wait 1\n"); }

FIGURE(engine_moving_1000_ms, "ms") {
  Swarm swarm;
  return bench::frameTime(swarm.run, [&] { swarm.move(); });
}

FIGURE(engine_still_1000_ms, "ms") {
  Run run(bench::tablet());
  const TextureRef texture = run.textures->make(ball());
  for (int i = 0; i < 10; ++i) {
    auto outer = run.stage->add<Group>();
    for (int k = 0; k < 10; ++k) scatter(*outer->add<Group>(), texture, 10, 32);
  }
  return bench::frameTime(run);
}

FIGURE(engine_one_of_10000_ms, "ms") {
  Run run(bench::tablet());
  const auto images = scatter(*run.stage, run.textures->make(ball()), 10000, 16);
  return bench::frameTime(run, [&] { images[5000]->translate(1, 0); });
}

/// A group of 1000 is asked for its box 100 times, each time after one of its children has moved.
FIGURE(engine_bounds_100_ms, "ms") {
  Run run(bench::tablet());
  auto group = run.stage->add<Group>();
  const auto images = scatter(*group, run.textures->make(ball()), 1000);
  int moves = 0;
  return bench::medianTime([&] {
    for (const int end = moves + 100; moves < end; ++moves) {
      images[moves * 7 % 1000]->setPosition(placeOf(moves, moves));
      if (group->contentBounds().empty()) throw Error("The group has no box");
    }
  });
}

/// A frame in which 50 groups restack their 12 children, as skeletons do with their slots. It must not allocate.
FIGURE(engine_slots_50_ms, "ms") {
  Run run(bench::tablet());
  const TextureRef texture = run.textures->make(ball());
  std::vector<std::shared_ptr<Image>> slots;
  for (int i = 0; i < 50; ++i)
    for (auto& slot : scatter(*run.stage->add<Group>(), texture, 12, 32)) slots.push_back(slot);
  const bench::Work reorder = [&] {
    for (auto& slot : slots) slot->parent()->insert(slot);
  };
  const double time = bench::frameTime(run, reorder);
  const long allocated = bench::allocations([&] {
    reorder();
    bench::frame(run);
  });
  if (allocated > 0) throw Error("It allocates");
  return time;
}

/// A frame with 1000 tweens and 1000 repeating timers.
FIGURE(engine_time_2000_ms, "ms") {
  Run run(bench::tablet());
  for (auto& image : scatter(*run.stage, run.textures->make(ball()), 1000, 16)) {
    run.tweens->to(*image, {.time = 60000, .easing = Easing::outQuad, .x = 768, .y = 1024});
    run.timers->start(17, [](Timer&) {}, -1);
  }
  return bench::frameTime(run);
}
