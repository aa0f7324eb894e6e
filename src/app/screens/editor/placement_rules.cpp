#include "app/screens/editor/placement_rules.hpp"

#include <algorithm>

#include "lib/math/geometry.hpp"

namespace app {
namespace placement_rules {

/// How far from its origin a part may touch the ground, as shares of its size.
struct Reach {
  PartType type;
  double x, y;
  bool hangs;  // below the ground's origin, instead of sitting above it
};
constexpr Reach reaches[] = {
    {PartType::hair, 0.45, 0.49, false},
    {PartType::beard, 0.45, 0.49, true},
    {PartType::horn, 0.49, 0.49, false},
};

/// Probes the middle, the corners and the middles of the edges.
bool touches(const Ground& ground, engine::Point middle, engine::Point halfBox) {
  for (const double x : {0, -1, 1})
    for (const double y : {0, -1, 1})
      if (ground.contains(middle + engine::Point{x * halfBox.x, y * halfBox.y})) return true;
  return false;
}

}  // namespace placement_rules

bool checkRegion(PartType type, engine::Point origin, engine::Size size, std::span<const Ground> grounds) {
  using namespace placement_rules;
  const auto reach = std::ranges::find(reaches, type, &Reach::type);
  return std::ranges::any_of(grounds, [&](const Ground& ground) {
    if (reach == std::end(reaches)) return ground.contains(origin);
    const bool onWrongSide = reach->hangs ? origin.y < ground.origin.y : origin.y > ground.origin.y;
    if (onWrongSide) return ground.contains(origin);
    return touches(ground, origin, {reach->x * size.width, reach->y * size.height});
  });
}

bool checkWorkRegion(PartType type, engine::Point origin, const engine::Bounds& region) {
  const double side = type == PartType::face ? 0 : 2;
  return lib::checkBoxIntersection(engine::Bounds::around(origin, {side, side}), region);
}

engine::Point pushIntoRegion(const engine::Bounds& box, const engine::Bounds& region) {
  if (lib::checkBoxInBox(box, region)) return {};
  return lib::clampBoxInToBox(box, region) - box.centre();
}

}  // namespace app
