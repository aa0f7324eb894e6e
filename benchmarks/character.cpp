// What characters cost: to dance, and to be built.

#include <algorithm>
#include <cmath>
#include <nlohmann/json.hpp>
#include <numbers>
#include <vector>

#include "app/character/draw_config.hpp"
#include "app/character/spine_monster.hpp"
#include "app/works/course.hpp"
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
    return add(CharacterDocument::load(course.source()).value());
  }
  std::shared_ptr<SpineMonster> add(const CharacterDocument& document) {
    auto dancer = run.stage->add<SpineMonster>(document);
    dancer->setScale(0.5);
    dancer->setPosition(180 + 290 * (run.stage->count() % 5), run.stage->count() <= 5 ? 700 : 1400);
    dancer->playAnim("home1", {.loop = true});
    return dancer;
  }
  void addForPainting(const Course& course) {
    run.stage->add<CombinationObject>(CharacterDocument::load(course.source()).value(), PartOptions{.editMode = true})
        ->setPosition(768, 1024);
  }
  /// Adds a character of five parts, each cut from so many round pieces of paper.
  void addCutDancer(int piecesInPart) {
    using engine::Json;
    Json outline;
    for (int corner = 0; corner < 60; ++corner)
      for (const double quarter : {0.25, 0.0})
        outline += 130 * std::sin(2 * std::numbers::pi * (quarter + corner / 60.0));
    const auto place = [](double x, double y) {
      return Json{{"x", x}, {"y", y}, {"xScale", 1}, {"yScale", 1}, {"rotation", 0}};
    };
    const auto part = [&](const char* kind, const char* name, double x, double y) {
      Json pieces;
      for (int i = 0; i < piecesInPart; ++i) {
        const int spot = i * 29 / std::max(piecesInPart - 1, 1);  // the part is as large with any number of pieces
        pieces += {{"spineType", "cutoff"},
                   {"transform", place(spot % 6 * 10, spot / 6 * 10)},
                   {"custom", {{"material", "large/" + std::to_string(1 + i % 3)}, {"vertices", outline}}}};
      }
      return Json{{"spineType", kind}, {"spine", name}, {"transform", place(x, y)}, {"children", pieces}};
    };
    add(CharacterDocument::read(
            {{"info",
              {part("customGroup", "leg/custom", 0, 250), part("customGroup", "hand/custom", -250, 0),
               part("customGroup", "hand/custom", 250, 0), part("customGroup", "body/custom", 0, 0),
               part("headGroup", "headGroup/custom", 0, -250)}}},
            {})
            .value());
  }
  /// Adds the characters of the last five courses, which are the richest, over and over.
  void addDancers(int count) {
    for (int i = 0; i < count; ++i) addDancer(courses[courses.size() - 1 - i % 5]);
  }
};

/// Returns the time from a course's document to its first frame, in an app that has cached nothing of it yet. It is the
/// 90th percentile of all courses.
template <class Add>
double buildingTime(Add add) {
  std::vector<double> times;
  for (size_t i = 0, count = 1; i < count; ++i) {
    Theatre theatre;
    count = theatre.courses.size();
    drawConfig();  // is read once for all characters, so it does not count
    bench::frame(theatre.run);
    times.push_back(bench::timeOfFrame(theatre.run, [&] { std::invoke(add, theatre, theatre.courses[i]); }));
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

/// A frame of ten dancers as a multiple of a frame of five. The two take turns, so that a busy machine slows both
/// alike.
FIGURE(dancers_growth, "times") {
  Theatre theatre;
  const auto timeOf = [&](int count) {
    theatre.run.stage->clear();
    theatre.addDancers(count);
    return bench::frameTime(theatre.run, {}, 60);
  };
  return bench::medianOf(9, [&] {
    const double five = timeOf(5);
    return timeOf(10) / five;
  });
}

/// Returns the processor time of a whole frame of five dancers, each cut from so many pieces, with all threads.
static double cutDancersTime(int pieces) {
  Theatre theatre;
  for (int i = 0; i < 5; ++i) theatre.addCutDancer(pieces / 5);
  bench::frames(theatre.run, 30);
  return bench::medianOf(
      60, [&] { return bench::wholeTime([&] { bench::frame(theatre.run); }, CLOCK_PROCESS_CPUTIME_ID); });
}

FIGURE(dancers_cut_150_ms, "ms") { return cutDancersTime(150); }

/// The same as a multiple of dancers of 10 pieces, which take turns with them.
FIGURE(dancers_cut_growth, "times") {
  return bench::medianOf(5, [] { return cutDancersTime(150) / cutDancersTime(10); });
}

/// How often five dancers draw into a canvas in 300 frames, their blinks included.
FIGURE(dancers_5_canvases, "canvases") {
  Theatre theatre;
  theatre.addDancers(5);
  const long before = theatre.run.renderer->canvasDrawings();
  bench::frames(theatre.run, 300);
  return theatre.run.renderer->canvasDrawings() - before;
}

/// How often five dancers allocate memory in 300 frames, once each of them has blinked.
FIGURE(dancers_5_allocations, "allocations") {
  Theatre theatre;
  theatre.addDancers(5);
  bench::frames(theatre.run, 700);
  return bench::allocations([&] { bench::frames(theatre.run, 300); });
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
  const auto addFirst = [&] {
    clear();
    add();
  };
  return bench::medianTime(add, 15, addFirst) / first;
}
