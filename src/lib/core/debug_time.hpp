#pragma once
// A stopwatch for developers' scenes. It reads the real clock, so it also runs within a frame.

#include <string>

namespace lib {

class DebugTime {
 public:
  /// Returns the time since the program began, in ms.
  static double currentTime();

  /// Both begin a new span.
  void start();
  void reset() { start(); }
  void stop();

  /// These return the span so far, or the one that was stopped; 0 before the first start.
  double getElapsedMilliseconds() const { return (running_ ? currentTime() : stopTime_) - startTime_; }
  double getElapsedSeconds() const { return getElapsedMilliseconds() / 1000; }
  /// Prints a line such as "Elapsed:[1500ms]", a tab and "[1.5s]".
  void printElapsed(const std::string& name = "Elapsed:") const;

 private:
  double startTime_ = 0, stopTime_ = 0;
  bool running_ = false;
};

}  // namespace lib
