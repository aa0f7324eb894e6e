/*
 * Cuts texts into views, joins them again, and converts between numbers and text. The word
 * functions all build on split(), so they count pieces alike: an empty piece in the middle has a
 * number of its own, one dropped at an end has none. The views are valid only as long as the text
 * they came from, which is why the functions that join pieces return a new string.
 */
#include "lib/text/split.hpp"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <cstdio>
#include <ranges>
#include <span>

namespace lib {
namespace {

std::string joinPieces(std::span<const std::string_view> pieces, char separator) {
  std::string text;
  for (size_t i = 0; i < pieces.size(); ++i) {
    if (i > 0) text += separator;
    text += pieces[i];
  }
  return text;
}

}  // namespace

std::vector<std::string_view> split(std::string_view text, char separator) {
  std::vector<std::string_view> pieces;
  for (const auto piece : std::views::split(text, separator)) pieces.emplace_back(piece.begin(), piece.end());
  // Only one empty piece goes at each end: ";a;;b;" gives "a", "", "b", but ";;a" gives "", "a".
  // The second check for emptiness is needed because the text ";" has no piece left after these
  // two lines.
  if (!pieces.empty() && pieces.back().empty()) pieces.pop_back();
  if (!pieces.empty() && pieces.front().empty()) pieces.erase(pieces.begin());
  return pieces;
}

std::vector<std::string_view> fastSplit(std::string_view text, char separator) {
  auto pieces = split(text, separator);
  std::erase(pieces, std::string_view());
  return pieces;
}

std::optional<double> toNumber(std::string_view text) {
  double number = 0;
  const char* const last = text.data() + text.size();
  const auto [end, error] = std::from_chars(text.data(), last, number);
  // Comparing `end` with `last` refuses "12px", of which from_chars reads just the 12. It also
  // reads "inf" and "nan", so these need the test for finiteness.
  return error == std::errc() && end == last && std::isfinite(number) ? std::optional(number) : std::nullopt;
}

std::string numberText(double number) {
  if (!std::isfinite(number)) return std::to_string(number);
  // 123.456 has 3 digits before the point and gets 11 decimals; 0.05 yields -1 and gets 15, so
  // leading zeros don't use up significant digits. Zero is set apart because it has no logarithm.
  const int whole = number == 0 ? 1 : int(std::floor(std::log10(std::abs(number)))) + 1;  // digits before the point
  // Has room for the longest results: about 309 digits before the point for the largest double, or
  // 337 decimals for the smallest.
  char text[350];
  std::snprintf(text, sizeof text, "%.*f", std::max(14 - whole, 0), number);
  std::string plain = text;
  // Only zeros behind a point may go, or 100000000000000 would shrink to 1.
  if (plain.find('.') != plain.npos) plain.erase(plain.find_last_not_of('0') + 1);
  if (plain.ends_with('.')) plain.pop_back();
  return plain;
}

std::string getWord(std::string_view text, size_t index, char separator) {
  return getWords(text, index, index, separator);
}

std::string getWords(std::string_view text, size_t first, size_t last, char separator) {
  const auto pieces = split(text, separator);
  // Clamping turns the default npos into the last piece. With four pieces, 2 to 3 becomes offset 1
  // and length 2.
  last = std::min(last, pieces.size());
  if (first < 1 || first > last) return {};
  return joinPieces(std::span(pieces).subspan(first - 1, last - first + 1), separator);
}

std::string setWord(std::string_view text, size_t index, std::string_view replacement, char separator) {
  auto pieces = split(text, separator);
  // An index out of range replaces nothing, but the text still loses an outer separator, since it
  // is joined from the pieces.
  if (index >= 1 && index <= pieces.size()) pieces[index - 1] = replacement;
  return joinPieces(pieces, separator);
}

std::string lpad(std::string text, size_t length, char letter) {
  // Without max(), the unsigned subtraction would wrap around for a text longer than `length`.
  return std::string(std::max(length, text.size()) - text.size(), letter) + text;
}

std::string rpad(std::string text, size_t length, char letter) {
  text.resize(std::max(length, text.size()), letter);
  return text;
}

int numOfPatternMatch(const std::string& text, const std::regex& pattern) {
  return std::distance(std::sregex_iterator(text.begin(), text.end(), pattern), {});
}

std::string concatPairs(const std::map<std::string, std::string>& map, std::string_view separator,
                        std::string_view equals) {
  std::string text;
  for (const auto& [key, value] : map) {
    if (!text.empty()) text += separator;
    text.append(key).append(equals).append(value);
  }
  return text;
}

std::map<int, std::string> getTagArray(const std::map<std::string, int>& tags) {
  const auto last = tags.find("NUMBER_OF_TAGS");
  std::map<int, std::string> names;
  for (const auto& [tag, number] : tags) {
    // With RED=0, BLUE=1 and NUMBER_OF_TAGS=2, the result is 1 "blue" and 2 "red". This line skips
    // the counter itself and whatever else has its number.
    if (last != tags.end() && number == last->second) continue;
    std::string& name = names[number == 0 && last != tags.end() ? last->second : number];
    // The name is emptied first, so of two tags with the same number the alphabetically later one
    // remains, instead of both run together.
    std::ranges::transform(tag, std::back_inserter(name = {}), [](unsigned char c) { return std::tolower(c); });
  }
  return names;
}

}  // namespace lib
