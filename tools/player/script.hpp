#pragma once
// Plays the app as a person would, by a script: `usage` lists the commands.

#include <filesystem>
#include <map>
#include <string>
#include <vector>

#include "engine/core/events.hpp"
#include "engine/core/geometry.hpp"
#include "engine/run.hpp"

namespace player {

class Script {
 public:
  explicit Script(engine::Run&);
  /// Throws `std::runtime_error` that tells the first failing line and why.
  void play(const std::string& file);

 private:
  using Words = std::vector<std::string>;
  void carryOut(const Words&);
  void frame();
  void wait(double milliseconds);
  void pick(const std::string& file);
  void tap(engine::Point);
  void down(int finger, engine::Point);
  void move(int finger, engine::Point, double milliseconds);
  void up(int finger);
  engine::Point& place(int finger);

  engine::Run& run_;
  engine::ScopedSubscription errors_;
  std::string error_;
  std::filesystem::path folder_;  // of the script
  std::map<int, engine::Point> fingers_;
  std::vector<double> work_;  // ms of each frame since the last `stats`
};

}  // namespace player
