#include "app/screens/home/debug_time.hpp"

#include <chrono>
#include <iomanip>
#include <iostream>
#include <sstream>

namespace app {
namespace {

const auto programStart = std::chrono::steady_clock::now();

}  // namespace

double DebugTime::currentTime() {
  return std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - programStart).count();
}

void DebugTime::start() {
  startTime_ = currentTime();
  running_ = true;
}

void DebugTime::stop() {
  stopTime_ = currentTime();
  running_ = false;
}

void DebugTime::printElapsed(const std::string& name) const {
  const double milliseconds = getElapsedMilliseconds();
  std::ostringstream line;
  line << std::setprecision(14) << name << "[" << milliseconds << "ms]\t[" << milliseconds / 1000 << "s]";
  std::cout << line.str() << std::endl;
}

}  // namespace app
