/*
 * Times the registered figures one after another and prints a line for each, with an earlier run's
 * value beside it if a file of those is given. Static `Figure` objects fill a map before `main`
 * starts, and `main` walks it in the order of names. Two counters that each thread has for itself,
 * driver time and allocations, mean something only as differences, so the measuring functions read
 * them before and after the work. The wrapped graphics calls add to the first and roll back the
 * second, which lets `time` and `allocations` leave the driver out.
 */
#include "bench.hpp"

#include <GLES3/gl3.h>

#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <ctime>
#include <fstream>
#include <map>
#include <new>
#include <span>
#include <stdexcept>
#include <string>
#include <vector>

#include "engine/core/thread_pool.hpp"

namespace {

// Is never reset. It must belong to the thread, because the clock that feeds it counts the
// processor time of one thread.
thread_local double driverTime = 0;
thread_local long allocated = 0;

/// Returns a clock's time in ms.
double read(clockid_t clock) {
  timespec now;
  clock_gettime(clock, &now);
  return now.tv_sec * 1e3 + now.tv_nsec / 1e6;
}

/// Counts the time and the allocations of its lifetime as the graphics driver's.
struct InDriver {
  // The destructor puts this count back, so what the driver allocates with `new` on this thread
  // drops out: 40 before, 43 during the call, 40 again after it.
  const long allocatedBefore = allocated;
  const double begin = read(CLOCK_THREAD_CPUTIME_ID);
  ~InDriver() {
    driverTime += read(CLOCK_THREAD_CPUTIME_ID) - begin;
    allocated = allocatedBefore;
  }
};

/// Returns a function with the signature of `call` that runs it inside an `InDriver`.
template <auto call, class Result, class... Arguments>
auto timed(Result (*)(Arguments...)) {
  // The plus makes a plain function pointer of the lambda. That works only without captures, which
  // is why `call` is a template argument. `meanwhile` ends after the call has returned, so `void`
  // calls need no case of their own.
  return +[](Arguments... arguments) {
    const InDriver meanwhile;
    return call(arguments...);
  };
}

/// Like `bench::medianOf`, after a few calls that fill the caches and do not count.
double medianWhenWarm(int rounds, const std::function<double()>& measure) {
  // Short series get a shorter warm-up: 100 rounds have 5 extra calls, 15 have 3, and fewer than 4
  // have none.
  for (int i = 0; i < std::min(5, rounds / 4); ++i) measure();
  return bench::medianOf(rounds, measure);
}

struct Entry {
  const char* unit;
  double (*measure)();
};

std::map<std::string, Entry>& figures() {
  // Figures register during static initialization, whose order across source files is not fixed. A
  // local static is built at its first use, so the map exists for whichever comes first.
  static std::map<std::string, Entry> all;
  return all;
}

/// Returns the values by name that an earlier run has printed into a file.
std::map<std::string, std::string> readEarlier(const std::string& path) {
  std::ifstream file(path);
  if (!file) throw std::runtime_error("There is no file " + path);
  std::map<std::string, std::string> values;
  // `rest` swallows the unit and any older value: "car_open_ms 12.3 ms, before 11.9" yields 12.3
  // for car_open_ms.
  std::string name, value, rest;
  while (file >> name >> value && std::getline(file, rest)) values[name] = value;
  return values;
}

}  // namespace

// The calls in which a driver works. The linker leads them through `timed`; see CMakeLists.txt. Calls that only set a
// state take less time than reading the clock, and count as ours.
#define DRIVER_CALL(name)                                                                    \
  extern "C" decltype(name) __real_##name;                                                   \
  extern "C" decltype(&name) choose_##name() { return timed<__real_##name>(__real_##name); } \
  extern "C" decltype(name) __wrap_##name __attribute__((ifunc("choose_" #name)));
DRIVER_CALL(glBindFramebuffer)
DRIVER_CALL(glBufferData)
DRIVER_CALL(glBufferSubData)
DRIVER_CALL(glClear)
DRIVER_CALL(glCompileShader)
DRIVER_CALL(glCopyTexSubImage2D)
DRIVER_CALL(glDeleteTextures)
DRIVER_CALL(glDrawElements)
DRIVER_CALL(glFinish)
DRIVER_CALL(glFramebufferTexture2D)
DRIVER_CALL(glGenerateMipmap)
DRIVER_CALL(glLinkProgram)
DRIVER_CALL(glReadPixels)
DRIVER_CALL(glTexStorage2D)
DRIVER_CALL(glTexSubImage2D)

[[gnu::noinline]] void* operator new(size_t size) {
  ++allocated;
  // `malloc(0)` may return null, which would look like a lack of memory here.
  if (void* memory = std::malloc(size ? size : 1)) return memory;
  throw std::bad_alloc();
}
[[gnu::noinline]] void operator delete(void* memory) noexcept { std::free(memory); }
[[gnu::noinline]] void operator delete(void* memory, size_t) noexcept { std::free(memory); }

namespace bench {

Figure::Figure(const char* name, const char* unit, double (*measure)()) { figures()[name] = {unit, measure}; }

void frame(engine::Run& run) {
  // Only errors that this very frame adds make it throw; older ones are already in the count.
  const int errors = run.errorCount();
  run.frame();
  if (run.errorCount() != errors) throw engine::Error("An unhandled error");
}

void frames(engine::Run& run, int count) {
  for (int i = 0; i < count; ++i) frame(run);
}

double time(const Work& work) {
  // Waiting takes no processor time, so it is added by hand. With 10 ms on the clock, 4 of them in
  // the driver, and 3 ms of waiting, the result is 9.
  const auto spent = [] { return read(CLOCK_THREAD_CPUTIME_ID) - driverTime + engine::run().threads->timeWaited(); };
  const double begin = spent();
  work();
  return spent() - begin;
}

double timeOfFrame(engine::Run& run, const Work& change) {
  return time([&] {
    if (change) change();
    frame(run);
  });
}

double wholeTime(const Work& work, clockid_t clock) {
  const double begin = read(clock);
  work();
  return read(clock) - begin;
}

double median(std::vector<double> values) {
  std::ranges::sort(values);
  return values[values.size() / 2];
}

double medianOf(int rounds, const std::function<double()>& measure) {
  std::vector<double> values(rounds);
  std::ranges::generate(values, measure);
  return median(values);
}

double medianTime(const Work& work, int rounds, const Work& prepare) {
  return medianWhenWarm(rounds, [&] {
    if (prepare) prepare();
    return time(work);
  });
}

double frameTime(engine::Run& run, const Work& change, int count) {
  return medianWhenWarm(count, [&] { return timeOfFrame(run, change); });
}

double timeToPicture(const std::string& script) {
  // The temporary stream closes at the end of this statement, so the script is complete on disk
  // before a player reads it.
  std::ofstream("build/release/first.play") << script << "shot /dev/stdout\n";
  return medianOf(7, [] {
    FILE* player = nullptr;
    const double taken = wallTime([&] {
      player = popen("exec build/release/player --draw --play build/release/first.play", "r");
      if (player) std::fgetc(player);
    });
    while (player && std::fgetc(player) != EOF) continue;
    // The loop above has read the output to its end, so the player could write all of it before
    // `pclose` waits for its exit status.
    if (!player || pclose(player) != 0) throw engine::Error("The player fails");
    return taken;
  });
}

long allocations(const Work& work) {
  const long before = allocated;
  work();
  return allocated - before;
}

}  // namespace bench

int main(int count, char** arguments) try {
  std::string wanted;
  std::map<std::string, std::string> earlier;
  // An argument with a dot is a file of earlier values, any other is a part of the wanted names.
  // The last of each kind counts.
  for (const std::string argument : std::span(arguments, count).subspan(1)) {
    if (argument.find('.') == argument.npos) {
      wanted = argument;
    } else {
      earlier = readEarlier(argument);
    }
  }
  bool found = false, failed = false;
  for (const auto& [name, figure] : figures()) {
    // Without such an argument `wanted` is empty, and an empty string is found in every name.
    if (name.find(wanted) == std::string::npos) continue;
    found = true;
    try {
      // `measure` runs before `printf` writes anything, so a figure that throws leaves no half
      // line behind.
      std::printf("%s %.4g %s", name.c_str(), figure.measure(), figure.unit);
      if (const auto before = earlier.find(name); before != earlier.end())
        std::printf(", before %s", before->second.c_str());
      std::printf("\n");
      std::fflush(stdout);
    } catch (const std::exception& error) {
      std::fprintf(stderr, "%s can't be measured. %s\n", name.c_str(), error.what());
      failed = true;
    }
  }
  if (!found) std::fprintf(stderr, "No figure has \"%s\" in its name.\n", wanted.c_str());
  return failed || !found;
} catch (const std::exception& error) {
  std::fprintf(stderr, "bench: %s\n", error.what());
  return 1;
}
