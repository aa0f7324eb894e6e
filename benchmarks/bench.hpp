#pragma once
// Figures for ./bench. One file for one subject; each figure makes its own run (and lib::App, if it needs one) and
// answers its value:
//
//   FIGURE(engine_spin_ms, "ms") {
//     engine::Run run(bench::tablet());
//     auto box = run.stage->add<engine::Rectangle>(768, 1024, 200, 200);
//     return bench::frameTime(run, [&] { box->rotate(1); });
//   }
//
// Times are processor time of the loop's thread, less what the graphics driver takes of it, in ms. A figure that
// throws, or whose run meets an unhandled error in `frame`, fails ./bench.

#include <ctime>
#include <functional>
#include <vector>

#include "engine/run.hpp"

#define FIGURE(name, unit)                                     \
  static double name();                                        \
  static const bench::Figure name##_figure(#name, unit, name); \
  static double name()

namespace bench {

struct Figure {
  Figure(const char* name, const char* unit, double (*measure)());
};

using Work = std::function<void()>;

inline engine::RunOptions tablet() {
  return {.windowless = true, .width = 768, .height = 1024, .seed = 1, .drawsUnseenFrames = true};
}

/// One frame, really drawn: a pixel of it is read back.
void frame(engine::Run&);

/// Of one call.
double time(const Work&);
/// Of one call, by the clock on the wall: the driver, its threads and all waiting count.
double wallTime(const Work&);
/// Of one call by any clock, the driver counted.
double wholeTime(const Work&, clockid_t);
double median(std::vector<double>);
/// The median of some calls, after a few that warm up. `prepare` comes before each and does not count.
double medianTime(const Work&, int rounds = 100, const Work& prepare = {});
/// The median of some frames, each with a `change` before it that counts too.
double frameTime(engine::Run&, const Work& change = {}, int frames = 100);

/// By the clock on the wall, from the start of the player through a script to the first byte of its picture.
double timeToPicture(const std::string& script);

/// How often one call asks for memory with `new`, the driver aside.
long allocations(const Work&);

}  // namespace bench
