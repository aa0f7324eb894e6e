#include "engine/skeleton/animation.hpp"

#include <algorithm>
#include <tuple>

namespace engine::skeleton {

namespace animation {

/// Returns the last key at or before the time, or the first key if there is none.
template <typename Keys>
auto running(const Keys& keys, double time) {
  const auto after =
      std::upper_bound(keys.begin(), keys.end(), time, [](double t, const auto& key) { return t < key.time; });
  return after == keys.begin() ? after : after - 1;
}

/// Returns the keys before and after the time, and the fraction of the way between their values.
template <typename Keys>
auto around(const Keys& keys, double time) {
  const auto key = running(keys, time), next = key + 1;
  if (time <= key->time || next == keys.end()) return std::tuple(key, key, 0.);
  return std::tuple(key, next, key->curve((time - key->time) / (next->time - key->time)));
}

}  // namespace animation

double Curve::operator()(double part) const {
  if (kind == Kind::linear) return part;
  if (kind == Kind::stepped) return part < 1 ? 0. : 1.;
  const auto bezier = [](double p1, double p2, double s) {
    const double r = 1 - s;
    return s * (3 * r * (r * p1 + s * p2) + s * s);
  };
  double low = 0, high = 1;  // x only rises along the curve, so bisection finds the parameter
  for (int i = 0; i < 14; ++i) {
    const double middle = (low + high) / 2;
    if (bezier(x1, x2, middle) < part)
      low = middle;
    else
      high = middle;
  }
  return bezier(y1, y2, (low + high) / 2);
}

Timeline::Values Timeline::at(double time) const {
  const auto [key, next, part] = animation::around(keys, time);
  Values values;
  for (size_t i = 0; i < values.size(); ++i) values[i] = key->values[i] + (next->values[i] - key->values[i]) * part;
  return values;
}

void DeformTimeline::addTo(std::span<Point> moves, double time, double share) const {
  const auto [key, next, part] = animation::around(keys, time);
  for (size_t i = 0; i < moves.size(); ++i)
    moves[i] = moves[i] + (key->moves[i] + (next->moves[i] - key->moves[i]) * part) * share;
}

const std::string& AttachmentTimeline::at(double time) const { return animation::running(keys, time)->name; }

std::shared_ptr<const Animation> reversed(const Animation& animation) {
  auto copy = std::make_shared<Animation>(animation);
  copy->name += "_reverse";
  copy->reversed = !animation.reversed;
  return copy;
}

}  // namespace engine::skeleton
