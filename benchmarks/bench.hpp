#pragma once
// The harness of ./bench. Each file holds the figures of one subject. A figure makes its own run (and lib::App, if it
// needs one) and returns its value:
//
//   FIGURE(engine_spin_ms, "ms") {
//     engine::Run run(bench::tablet());
//     auto box = run.stage->add<engine::Rectangle>(768, 1024, 200, 200);
//     return bench::frameTime(run, [&] { box->rotate(1); });
//   }
//
// All times are in ms. Unless a function says otherwise, they are the processor time of the loop's thread without the
// graphics driver's share, plus the time for which the loop waits for a picture's decoder. A figure that throws, or
// whose run meets an unhandled error in `frame`, fails ./bench.
//
// app_bench.hpp adds what the figures of the app's screens share.

#include <ctime>
#include <functional>
#include <string>
#include <vector>

#include "engine/run.hpp"

#define FIGURE(name, unit)                                     \
  static double name();                                        \
  static const bench::Figure name##_figure(#name, unit, name); \
  static double name()

namespace bench {

/// Registers a figure; see `FIGURE`.
struct Figure {
  Figure(const char* name, const char* unit, double (*measure)());
};

using Work = std::function<void()>;

/// Returns the options of a run without a window, in which every frame is really drawn at a tablet's size.
inline engine::RunOptions tablet() {
  return {.windowless = true, .width = 768, .height = 1024, .seed = 1, .drawsUnseenFrames = true};
}

/// Plays one frame. Throws when the app meets an unhandled error in it.
void frame(engine::Run&);
/// Plays several frames.
void frames(engine::Run&, int count);

// One measurement.
/// Returns the time of one call.
double time(const Work&);
/// Returns the time of one frame, together with that of a `change` that comes before it.
double timeOfFrame(engine::Run&, const Work& change = {});
/// Returns the time of one call by any clock of the system, with the driver's share.
double wholeTime(const Work&, clockid_t);
/// Returns the time of one call by the clock on the wall: the driver, other threads and all waiting count.
inline double wallTime(const Work& work) { return wholeTime(work, CLOCK_MONOTONIC); }
/// Returns how often one call allocates memory with `new`, without the driver's share.
long allocations(const Work&);

// Several measurements.
/// The list must not be empty. Of an even number of values it returns the upper one of the two in the middle.
double median(std::vector<double>);
/// Returns the median of what `measure` returns in so many calls.
double medianOf(int rounds, const std::function<double()>& measure);
/// Returns the median time of some calls, after a few that warm up. `prepare` comes before each and does not count.
double medianTime(const Work&, int rounds = 100, const Work& prepare = {});
/// Returns the median time of some frames, after a few that warm up. `change` comes before each and counts too.
double frameTime(engine::Run&, const Work& change = {}, int count = 100);
/// Starts the player several times with a script that then takes a picture. Returns the median time by the clock on the
/// wall, from the start of the process to the picture's first byte.
double timeToPicture(const std::string& script);

}  // namespace bench
