#pragma once
// Writes lines of the form "[LEVEL][name]message" to the standard output.
//
//   app().log.debug("scene created");

#include <source_location>
#include <string>
#include <string_view>

#include "engine/json/json.hpp"

namespace lib {

class Logger {
 public:
  Logger(std::string name, bool debugMode) : debugMode(debugMode), name_(std::move(name)) {}

  using Place = std::source_location;
  void info(std::string_view message, Place = Place::current()) const;
  void error(std::string_view message, Place = Place::current()) const;
  /// Writes only in debug mode.
  void debug(std::string_view message, Place = Place::current()) const;
  /// Prints any value that converts to JSON, after a prefix. Writes only in debug mode.
  void dump(std::string_view prefix, const engine::Json& value, Place = Place::current()) const;

  bool debugMode;
  bool showPath = false;  // adds the name of the calling source file to each line

 private:
  void write(std::string_view level, std::string_view message, const Place&) const;

  std::string name_;
};

}  // namespace lib
