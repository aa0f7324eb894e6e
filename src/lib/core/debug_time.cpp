/*
 * Measures spans as differences between readings that count from one fixed starting point.
 */
#include "lib/core/debug_time.hpp"

#include <chrono>
#include <iostream>

#include "lib/text/split.hpp"

namespace lib {
namespace {

// A steady clock never runs backwards, so setting the system time does not disturb a span.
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
  // Stopping again lengthens the span: start at 100, stops at 400 and 900 give 800 ms.
  stopTime_ = currentTime();
  running_ = false;
}

void DebugTime::printElapsed(const std::string& name) const {
  const double milliseconds = getElapsedMilliseconds();
  std::cout << name << "[" << numberText(milliseconds) << "ms]\t[" << numberText(milliseconds / 1000) << "s]"
            << std::endl;
}

}  // namespace lib
