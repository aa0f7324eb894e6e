#include "app/character/character_budget.hpp"

#include <algorithm>

namespace app {
namespace character_budget {

/// The widest screen in square units. No piece and no painting is larger, and nothing covers more when it is drawn.
constexpr double screenArea = 10e6;

}  // namespace character_budget

bool CharacterBudget::takeDrawnPart(engine::Size size, double scale) {
  const double area = size.width * size.height;
  return take({.parts = 1, .area = std::min(area * scale, character_budget::screenArea), .pixels = area});
}

bool CharacterBudget::takePiece(engine::Size size, double scale, size_t corners) {
  using namespace character_budget;
  const double area = size.width * size.height;
  const auto count = static_cast<double>(corners);
  if (area > screenArea) return false;
  const double drawn = std::min(area * scale, screenArea);
  return take({.pieces = 1, .corners = count, .cornerPairs = count * count, .area = drawn});
}

bool CharacterBudget::takePainting(double pixels, double fileBytes) {
  return pixels <= character_budget::screenArea && take({.pixels = pixels, .fileBytes = fileBytes});
}

bool CharacterBudget::takeWhole(const CharacterBudget& other) { return take(other.taken_); }

bool CharacterBudget::take(const Cost& cost) {
  constexpr double Cost::* items[] = {&Cost::elements,    &Cost::parts, &Cost::pieces, &Cost::corners,
                                      &Cost::cornerPairs, &Cost::area,  &Cost::pixels, &Cost::fileBytes};
  if (std::ranges::any_of(items, [&](auto item) { return cost.*item > left_.*item; })) return false;
  for (const auto item : items) {
    left_.*item -= cost.*item;
    taken_.*item += cost.*item;
  }
  return true;
}

}  // namespace app
