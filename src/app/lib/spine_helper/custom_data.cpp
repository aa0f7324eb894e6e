/*
 * Splits text such as "fringe;material=12" into the name "fringe" and the value "12" under
 * "material".
 */
#include "app/lib/spine_helper/custom_data.hpp"

#include "lib/text/split.hpp"

namespace app {

CustomData::CustomData(std::string_view text) {
  for (const std::string_view piece : lib::split(text, ';')) {
    // The first piece that isn't empty becomes the name, even if it is also a setting.
    if (name_.empty()) name_ = piece;
    // A repeated key keeps its last value.
    if (const auto sides = lib::split(piece, '='); sides.size() >= 2) values_[std::string(sides[0])] = sides[1];
  }
}

std::optional<std::string> CustomData::value(std::string_view key) const {
  const auto found = values_.find(key);
  return found == values_.end() ? std::nullopt : std::optional(found->second);
}

double CustomData::number(std::string_view key, double otherwise) const {
  return lib::toNumber(value(key).value_or("")).value_or(otherwise);
}

}  // namespace app
