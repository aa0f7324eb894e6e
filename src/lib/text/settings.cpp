/*
 * Splits the text once, in the constructor, and answers each later query from the map built there;
 * numbers and lists are parsed anew on every call.
 */
#include "lib/text/settings.hpp"

#include "lib/text/split.hpp"

namespace lib {

Settings::Settings(std::string_view text) : data_(text) {
  for (const std::string_view piece : fastSplit(text, ';')) {
    if (name_.empty()) name_ = piece;
    // "a=b=c" stores "b" under "a". "material=" stores nothing, because fastSplit() drops the
    // empty part and leaves only one.
    if (const auto sides = fastSplit(piece, '='); sides.size() >= 2) values_[std::string(sides[0])] = sides[1];
  }
}

std::optional<std::string> Settings::value(std::string_view key) const {
  const auto found = values_.find(key);
  return found == values_.end() ? std::nullopt : std::optional(found->second);
}

double Settings::number(std::string_view key, double otherwise) const {
  return toNumber(value(key).value_or("")).value_or(otherwise);
}

std::vector<std::string> Settings::list(std::string_view key) const {
  const std::string text = value(key).value_or("");
  // A comma wins, so "left_arm,right" keeps its underscore.
  const auto items = fastSplit(text, text.find(',') == text.npos ? '_' : ',');
  return {items.begin(), items.end()};
}

}  // namespace lib
