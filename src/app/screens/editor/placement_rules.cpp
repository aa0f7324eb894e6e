#include "app/screens/editor/placement_rules.hpp"

#include <algorithm>

#include "lib/math/geometry.hpp"

namespace app {
namespace placement_rules {

/// How far from its origin a part may touch the ground, as shares of its size.
struct Reach {
  PartType type;
  double x, y;
  bool hangs = false;        // below the ground's origin, instead of sitting above it
  bool middleCounts = true;  // whether it may touch the ground with its middle alone
  double lowest = 0;         // how far below the ground's origin it may sit, as a share of the ground's height
};
constexpr Reach reaches[] = {
    {PartType::hair, 0.45, 0.49},
    {PartType::beard, 0.45, 0.49, true},
    {PartType::horn, 0.49, 0.49},
    {PartType::hat, 0.35, 0.35, false, false},
    {PartType::ear, 0.375, 0.375, false, false, 0.35},
};

/// Probes the corners and the middles of the edges, and perhaps the middle.
bool touches(const Ground& ground, engine::Point middle, const Reach& reach, engine::Size size) {
  for (const double x : {0, -1, 1})
    for (const double y : {0, -1, 1}) {
      if (x == 0 && y == 0 && !reach.middleCounts) continue;
      if (ground.contains(middle + engine::Point{x * reach.x * size.width, y * reach.y * size.height})) return true;
    }
  return false;
}

}  // namespace placement_rules

bool checkRegion(PartType type, engine::Point origin, engine::Size size, std::span<const Ground> grounds) {
  using namespace placement_rules;
  const auto reach = std::ranges::find(reaches, type, &Reach::type);
  return std::ranges::any_of(grounds, [&](const Ground& ground) {
    if (reach == std::end(reaches)) return ground.contains(origin);
    const double border = ground.origin.y + reach->lowest * ground.height;
    const bool onWrongSide = reach->hangs ? origin.y < border : origin.y > border;
    return onWrongSide ? ground.contains(origin) : touches(ground, origin, *reach, size);
  });
}

bool checkWorkRegion(PartType type, engine::Point origin, const engine::Bounds& region) {
  const double side = type == PartType::face ? 0 : 2;
  return lib::checkBoxIntersection(engine::Bounds::around(origin, {side, side}), region);
}

engine::Point pushIntoRegion(const engine::Bounds& box, const engine::Bounds& region) {
  // A box larger than the region may reach out of its right or lower edge.
  const engine::Bounds room{region.xMin, region.yMin, std::max(region.xMax, region.xMin + box.width()),
                            std::max(region.yMax, region.yMin + box.height())};
  if (lib::checkBoxInBox(box, room)) return {};
  return lib::clampBoxInToBox(box, room) - box.centre();
}

}  // namespace app
