#pragma once
// Console lines with a level: app().log.debug("scene created");

#include <source_location>
#include <string>
#include <string_view>

namespace lib {

class Logger {
 public:
  explicit Logger(std::string name = {}, bool debugMode = true) : debugMode(debugMode), name_(std::move(name)) {}

  using Place = std::source_location;
  void info(std::string_view message, Place = Place::current()) const;
  void error(std::string_view message, Place = Place::current()) const;
  /// Only in debug mode.
  void debug(std::string_view message, Place = Place::current()) const;

  bool debugMode;
  bool showPath = false;  // of the source file that writes

 private:
  void write(std::string_view level, std::string_view message, const Place&) const;

  std::string name_;
};

}  // namespace lib
