#pragma once
// The player's start options.

#include <string>
#include <string_view>
#include <vector>

#include "engine/run.hpp"

namespace player {

struct Options {
  engine::RunOptions run;
  std::string script;         // a file, or "-" for the standard input; without one a person plays in a window
  bool checksStills = false;  // a frame of the script that was not drawn, as nothing had changed, must look the same
  std::string scene;          // the scene to begin with; without one the app starts as usual
  bool listsScenes = false;   // only tell which scenes there are
};

extern const char* const usage;

/// Reads the command line, and the options in the first line of the script that it names. Throws `std::runtime_error`
/// for an option that is unknown or has a bad value.
Options readOptions(int count, char** arguments);
/// Throws `std::runtime_error` unless the whole text is a finite number.
double readNumber(std::string_view text);
/// Splits a line at its white space.
std::vector<std::string> wordsOf(const std::string& line);

}  // namespace player
