#include "app/painting/stroke.hpp"

#include <algorithm>
#include <utility>

#include "lib/math/bezier.hpp"
#include "lib/math/geometry.hpp"

namespace app {

using engine::Point;

void Stroke::begin(Point point) {
  points_ = {point};
  lastPlace_ = point;
  heading_ = {};
}

void Stroke::add(Point point) { points_.push_back(point); }

std::vector<Point> Stroke::take(double distance) {
  const double step = distance < 1 ? 0.75 * distance : 1;
  std::vector<Point> places;
  for (size_t i = 2; i < points_.size(); ++i) {
    // A quadratic Bezier curve leads from the middle of one move to the middle of the next.
    const Point bend = points_[i - 1];
    const Point from = (points_[i - 2] + bend) * 0.5, to = (bend + points_[i]) * 0.5;
    const double way = lib::distance(from, bend) + lib::distance(bend, to);  // in a hairpin the ends lie close
    const int pieces = std::max(1, static_cast<int>(way / step));
    for (int piece = 0; piece < pieces; ++piece) {
      const Point place = lib::pointOnBend(from, bend, to, static_cast<double>(piece) / pieces);
      if (lib::distance(lastPlace_, place) < distance) continue;
      places.push_back(place);
      heading_ = place - std::exchange(lastPlace_, place);
    }
  }
  if (points_.size() > 2) points_.erase(points_.begin(), points_.end() - 2);
  return places;
}

std::vector<Point> smoothLine(std::span<const Point> line, double distance) {
  if (line.empty()) return {};
  Stroke stroke;
  stroke.begin(line.front());
  for (const Point point : line.subspan(1)) stroke.add(point);
  return stroke.take(distance);
}

}  // namespace app
