#include "lib/text/split.hpp"

#include <charconv>
#include <cmath>
#include <ranges>

namespace lib {

std::vector<std::string_view> split(std::string_view text, char separator) {
  std::vector<std::string_view> pieces;
  for (const auto piece : std::views::split(text, separator))
    if (!piece.empty()) pieces.emplace_back(piece.begin(), piece.end());
  return pieces;
}

std::optional<double> toNumber(std::string_view text) {
  double number = 0;
  const char* const last = text.data() + text.size();
  const auto [end, error] = std::from_chars(text.data(), last, number);
  return error == std::errc() && end == last && std::isfinite(number) ? std::optional(number) : std::nullopt;
}

}  // namespace lib
