#pragma once
// Plays the app as a person would, by a script: `usage` lists the commands.

#include <filesystem>
#include <functional>
#include <iosfwd>
#include <map>
#include <string>
#include <vector>

#include "engine/core/events.hpp"
#include "engine/core/geometry.hpp"
#include "engine/run.hpp"

namespace player {

class Script {
 public:
  /// `out` takes the answers, and the reports whose file is "-". With `checksStills`, a frame that the run has not
  /// drawn fails when it would have looked different from the one before.
  Script(engine::Run&, std::ostream& out, bool checksStills = false);
  /// Plays a file and ends the run. Throws `std::runtime_error` that tells the first failing line and why.
  void play(const std::string& file);
  /// Answers each command with one line, "ok" or "failed: REASON", and ends the run when the input ends. Empty lines
  /// and comments get no answer.
  void converse(std::istream& commands);

 private:
  /// Runs the command of one line, and throws when it fails. Returns false for a line without a command.
  bool carryOut(const std::string& line);
  /// Throws the first error that the app has not handled since the last call, if there is one.
  void throwUnhandledError();
  void end();
  void expectScene(const std::string& name) const;
  void expectAt(const std::string& path, engine::Point) const;
  void expectGone(const std::string& path) const;
  void shot(const std::string& file);
  /// Lets `write` fill a file, or the output for the file "-".
  void report(const std::string& file, const std::function<void(std::ostream&)>& write);
  void frame();
  void wait(double milliseconds);
  void pick(const std::string& file);
  void until(const std::string& path, double realMilliseconds);
  void tap(engine::Point);
  void drag(engine::Point from, engine::Point to, double milliseconds);
  void down(int finger, engine::Point);
  void move(int finger, engine::Point, double milliseconds);
  void up(int finger);
  /// Returns where a finger is. Throws when it is not down.
  engine::Point& place(int finger);

  engine::Run& run_;
  std::ostream& out_;
  const bool checksStills_;
  engine::ScopedSubscription errors_;
  std::filesystem::path folder_;  // the folder of the script's file
  std::string error_;             // the first unhandled error of the app during the present command
  std::map<int, engine::Point> fingers_;
  std::vector<double> frameTimes_;  // in ms, of each frame since the last `stats`
};

}  // namespace player
