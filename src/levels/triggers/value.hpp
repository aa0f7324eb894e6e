#pragma once
// The values of action properties and level variables, and the parsers that give them a type.

#include <functional>
#include <limits>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <variant>

#include "engine/display/object.hpp"

namespace levels {

/// Documents give only texts. Objects and functions come from code, under keys that contain "ext_".
using Value = std::variant<bool, double, std::string, std::weak_ptr<engine::DisplayObject>, std::function<void()>>;
using Properties = std::map<std::string, Value, std::less<>>;

/// The free fields of a level object, which actions set and mini-games read, such as "ext_id" or "color".
struct LevelFields : Properties {};

/// Bounds a number, or the length of a text in bytes. Both ends are allowed.
struct Limit {
  double min = -std::numeric_limits<double>::infinity(), max = std::numeric_limits<double>::infinity();
};

/// Converts values. The functions throw, naming the property, when a value has the wrong type or is outside its limit.
struct TypeParser {
  static double number(const Value&, const std::string& property, Limit = {});
  static std::string string(const Value&, const std::string& property, Limit = {});
  /// Never throws: anything but true, false and their texts gives nothing.
  static std::optional<bool> boolean(const Value&);
};

/// Throws the error "property <property> <complaint>, target=nil".
[[noreturn]] void rejectProperty(const std::string& property, const std::string& complaint);

}  // namespace levels
