// What characters cost: to dance, and to be built.

#include <algorithm>
#include <vector>

#include "app/lib/spine_helper/draw_config.hpp"
#include "app/lib/spine_helper/tools/spine_monster.hpp"
#include "app/model/course.hpp"
#include "bench.hpp"
#include "engine/graphics/renderer.hpp"
#include "lib/app.hpp"

namespace {

using namespace app;

struct Theatre {
  engine::Run run{bench::tablet()};
  lib::App app;
  const std::vector<Course> courses = [] {
    auto all = allCourses();
    std::erase_if(all, [](const Course& course) { return course.isFree(); });
    return all;
  }();

  std::shared_ptr<SpineMonster> addDancer(const Course& course) {
    auto dancer = run.stage->add<SpineMonster>(CharacterDocument::load(course.source()).value());
    dancer->setScale(0.5);
    dancer->setPosition(180 + 290 * (run.stage->count() % 5), run.stage->count() <= 5 ? 700 : 1400);
    dancer->playAnim("home1", {.loop = true});
    return dancer;
  }
  void addForPainting(const Course& course) {
    run.stage->add<CombinationObject>(CharacterDocument::load(course.source()).value(), PartOptions{.editMode = true})
        ->setPosition(768, 1024);
  }
  /// The last five courses are the richest.
  void addDancers(int count) {
    for (int i = 0; i < count; ++i) addDancer(courses[courses.size() - 1 - i % 5]);
  }
};

/// From the document to the first frame, in an app that knows nothing of it yet. Nine of ten courses are quicker.
template <class Add>
double buildingTime(Add add) {
  std::vector<double> times;
  for (size_t i = 0, count = 1; i < count; ++i) {
    Theatre theatre;
    count = theatre.courses.size();
    drawConfig();
    bench::frame(theatre.run);
    times.push_back(bench::time([&] {
      std::invoke(add, theatre, theatre.courses[i]);
      bench::frame(theatre.run);
    }));
  }
  std::ranges::sort(times);
  return times[times.size() * 9 / 10];
}

}  // namespace

FIGURE(dancers_5_ms, "ms") {
  Theatre theatre;
  theatre.addDancers(5);
  return bench::frameTime(theatre.run, {}, 240);
}

/// The same five twice, in the same steps. Five and ten take turns, so that a busy machine slows both alike.
FIGURE(dancers_growth, "times") {
  Theatre theatre;
  const auto timeOf = [&](int count) {
    theatre.run.stage->clear();
    theatre.addDancers(count);
    return bench::frameTime(theatre.run, {}, 60);
  };
  std::vector<double> ratios;
  for (int round = 0; round < 9; ++round) {
    const double five = timeOf(5);
    ratios.push_back(timeOf(10) / five);
  }
  return bench::median(ratios);
}

/// In 300 frames, blinks and all.
FIGURE(dancers_5_canvases, "canvases") {
  Theatre theatre;
  theatre.addDancers(5);
  const long before = theatre.run.renderer->canvasDrawings();
  for (int i = 0; i < 300; ++i) bench::frame(theatre.run);
  return theatre.run.renderer->canvasDrawings() - before;
}

/// In 300 frames, once everybody has blinked.
FIGURE(dancers_5_allocations, "allocations") {
  Theatre theatre;
  theatre.addDancers(5);
  const auto dance = [&](int frames) {
    while (frames-- > 0) bench::frame(theatre.run);
  };
  dance(700);
  return bench::allocations([&] { dance(300); });
}

FIGURE(character_play_ms, "ms") { return buildingTime(&Theatre::addDancer); }
FIGURE(character_paint_ms, "ms") { return buildingTime(&Theatre::addForPainting); }

/// What a character costs while another one of the same parts is there, as a share of the first one's cost.
FIGURE(character_second_share, "times") {
  Theatre theatre;
  const auto add = [&] {
    theatre.addDancer(theatre.courses.back());
    bench::frame(theatre.run);
  };
  const auto clear = [&] { theatre.run.stage->clear(); };
  const double first = bench::medianTime(add, 15, clear);
  return bench::medianTime(add, 15, [&] { clear(), add(); }) / first;
}
