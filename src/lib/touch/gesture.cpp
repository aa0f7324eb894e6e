#include "lib/touch/gesture.hpp"

#include <array>

#include "lib/math/geometry.hpp"

namespace lib {
namespace gesture {

constexpr double rollAngle = 40, angleDeviate = 15;  // degrees
constexpr double deadRadius = 5;                     // points this near to the first one have no reliable direction

struct Spread {
  double largestAngle = 0;  // degrees between a point and the last one, seen from the first; NaN if first is last
  int clockwiseLead = 0;    // the number of clockwise steps around the first point, less that of the others
};

Spread checkRadiate(std::span<const engine::Point> points) {
  const engine::Point first = points.front();
  Spread spread;
  for (size_t i = 1; i + 1 < points.size(); ++i) {
    const engine::Point here = points[i], next = points[i + 1];
    if (distance(first, here) <= deadRadius || distance(first, next) <= deadRadius) continue;
    const double angle = angleAt(first, here, points.back());
    if (!(angle < spread.largestAngle)) spread.largestAngle = angle;  // also takes over a NaN
    spread.clockwiseLead += det(here - first, next - first) > 0 ? 1 : -1;
  }
  return spread;
}

Gesture direction(engine::Point from, engine::Point to) {
  using enum Gesture;
  const engine::Point way = to - from;
  if (way.x == 0 && way.y == 0) return stay;
  const double fromHorizontal = angleOf({}, {std::abs(way.x), std::abs(way.y)}), fromVertical = 90 - fromHorizontal;
  if (fromHorizontal < angleDeviate) return way.x < 0 ? left : right;
  if (fromVertical < angleDeviate) return way.y < 0 ? up : down;
  if (fromHorizontal == angleDeviate || fromVertical == angleDeviate) return stay;
  if (way.y < 0) return way.x < 0 ? leftUp : rightUp;
  return way.x < 0 ? leftDown : rightDown;
}

}  // namespace gesture

std::string_view gestureName(Gesture gesture) {
  static constexpr std::array names{"up",        "down",    "left", "right", "leftDown", "leftUp",
                                    "rightDown", "rightUp", "CCW",  "CW",    "stay"};
  return names[static_cast<size_t>(gesture)];
}

std::optional<Gesture> checkGesture(std::span<const engine::Point> points) {
  if (points.size() < 2) return {};
  const gesture::Spread spread = gesture::checkRadiate(points);
  if (spread.largestAngle > gesture::rollAngle) return spread.clockwiseLead < 0 ? Gesture::CCW : Gesture::CW;
  return gesture::direction(points.front(), points.back());
}

}  // namespace lib
