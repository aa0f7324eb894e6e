// The whole app, from the first start through every screen.

#include "config/journey.hpp"

#include <malloc.h>

#include <fstream>

#include "bench.hpp"

/// The most memory that the process held at once. What earlier figures have freed is given back first.
FIGURE(journey_peak_mb, "MB") {
  malloc_trim(0);
  if (!(std::ofstream("/proc/self/clear_refs") << "5" << std::flush)) throw engine::Error("Cannot reset the peak");
  app::Journey(bench::tablet()).travel();

  std::ifstream status("/proc/self/status");
  for (std::string line; std::getline(status, line);)
    if (line.starts_with("VmHWM:")) return std::stod(line.substr(6)) / 1024;
  throw engine::Error("The system tells no peak");
}
