/*
 * Sends all levels through `write`, which puts each line together; debug mode is checked before
 * that.
 */
#include "lib/core/logger.hpp"

#include <iostream>
#include <nlohmann/json.hpp>

namespace lib {

void Logger::info(std::string_view message, Place place) const { write("INFO", message, place); }

void Logger::error(std::string_view message, Place place) const { write("ERROR", message, place); }

void Logger::debug(std::string_view message, Place place) const {
  if (debugMode) write("DEBUG", message, place);
}

void Logger::dump(std::string_view prefix, const engine::Json& value, Place place) const {
  // The check comes first, so outside debug mode the value is not turned into text.
  if (debugMode) write("DUMP", std::string(prefix) + engine::printJson(value), place);
}

void Logger::write(std::string_view level, std::string_view message, const Place& place) const {
  std::string line = "[" + std::string(level) + "]";
  if (!name_.empty()) line += "[" + name_ + "]";
  if (showPath) {
    // Without a slash, `find_last_of` gives `npos`, and adding 1 wraps to 0, which keeps the whole
    // name.
    const std::string_view file = place.file_name();
    line += "[" + std::string(file.substr(file.find_last_of('/') + 1)) + "]";
  }
  std::cout << line << message << std::endl;
}

}  // namespace lib
