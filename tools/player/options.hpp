#pragma once
// The player's start options.

#include <string>
#include <string_view>

#include "engine/run.hpp"

namespace player {

struct Options {
  engine::RunOptions run;
  std::string script;  // a file, or "-" for the standard input; empty: a person plays
  std::string scene;   // empty: the usual first one
};

extern const char* const usage;

// Both throw `std::runtime_error` with a plain message.
Options readOptions(int count, char** arguments);
double readNumber(std::string_view text);

}  // namespace player
