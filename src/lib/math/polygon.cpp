/*
 * Keeps the corners of a polygon clockwise on the screen and answers questions about them. The
 * constructor removes straight corners, sets the direction, and measures the shape only if at
 * least three corners remain and it does not cross itself. Convexity, merging and triangulation
 * rely on that direction, as they read a negative `det` as a reflex turn or expect common edges to
 * run opposite ways. `splitConvex` triangulates and then joins the pieces again along common
 * edges.
 */
#include "lib/math/polygon.hpp"

#include <algorithm>
#include <array>
#include <limits>
#include <numeric>

#include "engine/graphics/outline.hpp"
#include "lib/math/geometry.hpp"

namespace lib {

using engine::Point;

Polygon::Polygon(std::span<const Point> outline) {
  const size_t given = outline.size();
  const auto at = [&](size_t i) { return outline[i % given]; };
  for (size_t i = 0; i < given; ++i) {  // the outline's last corner comes first
    const Point before = at(i + given - 2), corner = at(i + given - 1), after = at(i + given);
    // The turn is also 0 where neighbours are equal, so an outline must not repeat its first point
    // at the end.
    if (det(corner - before, after - before) != 0) vertices_.push_back(corner);
  }
  const size_t count = vertices_.size();
  if (count < 3) return;

  // The leftmost corner is convex, so the turn there tells the direction of the whole outline.
  const size_t leftmost = std::ranges::min_element(vertices_, {}, &Point::x) - vertices_.begin();
  const Point before = vertices_[(leftmost + count - 1) % count];
  if (det(vertices_[leftmost] - before, vertices_[(leftmost + 1) % count] - before) < 0)
    std::ranges::reverse(vertices_);
  if (engine::crossesItself(vertices_, engine::Touching::allowed)) return;
  measure();
}

void Polygon::measure() {
  // Seen from a corner, so that a small polygon far from the origin loses no digits.
  const Point corner = vertices_.front();
  Point moment;
  area_ = 0;
  for (size_t i = 2; i < vertices_.size(); ++i) {
    const Point a = vertices_[i - 1] - corner, b = vertices_[i] - corner;
    area_ += det(a, b) / 2;
    // Weighs each triangle's centre, (a + b) / 3, by its area, det / 2. Areas are signed, so what
    // the fan covers outside a reflex corner cancels out. With a = (6, 0) and b = (0, 6) the area
    // is 18 and the centre (2, 2).
    moment = moment + (a + b) * (det(a, b) / 6);
  }
  centroid_ = corner + moment * (1 / area_);
}

engine::Bounds Polygon::bbox() const {
  engine::Bounds box;
  for (const Point vertex : vertices_) box.add(vertex);
  return box;
}

bool Polygon::isConvex() const {
  const size_t count = vertices_.size();
  for (size_t i = 0; i < count; ++i) {
    const Point a = vertices_[i], b = vertices_[(i + 1) % count], c = vertices_[(i + 2) % count];
    if (det(b - a, c - b) < 0) return false;
  }
  return true;
}

void Polygon::move(double dx, double dy) {
  for (Point& vertex : vertices_) vertex = vertex + Point{dx, dy};
  if (isLegal()) measure();
}

void Polygon::rotate(double degrees, std::optional<Point> about) {
  const Point centre = about.value_or(centroid_);
  for (Point& vertex : vertices_) vertex = rotateAboutPoint(vertex, centre, degrees);
  if (isLegal()) measure();
}

void Polygon::scale(double factor, std::optional<Point> about) {
  const Point centre = about.value_or(centroid_);
  // A negative factor also turns the shape by half a circle, which keeps it clockwise.
  for (Point& vertex : vertices_) vertex = centre + (vertex - centre) * factor;
  if (isLegal()) measure();
}

bool Polygon::contains(Point point) const {
  bool inside = false;
  for (size_t i = 0, before = vertices_.size() - 1; i < vertices_.size(); before = i++) {
    const Point p = vertices_[before], q = vertices_[i];
    // Counts the edges to the right of the point. Using >= for both ends counts a corner at the
    // point's height once where the outline passes through that height, and it skips level edges,
    // which would divide by 0.
    if ((p.y >= point.y) != (q.y >= point.y) && point.x - p.x < (point.y - p.y) * (q.x - p.x) / (q.y - p.y))
      inside = !inside;
  }
  return inside;
}

std::vector<double> Polygon::intersectionsWithRay(Point from, Point direction) const {
  std::vector<double> places;
  for (size_t i = 0, before = vertices_.size() - 1; i < vertices_.size(); before = i++) {
    const Point start = vertices_[before] - from, end = vertices_[i] - from, edge = end - start;
    const double turn = det(direction, edge);
    if (turn != 0) {
      const double alongEdge = det(direction, end) / turn;  // from its end
      // Places are multiples of `direction`, which must have a length, and they are negative
      // behind `from`. Both ends of an edge count, so a corner can be listed twice. From (-5, 5)
      // along (1, 0), a square from 0 to 10 gives 5 and 15.
      if (alongEdge >= 0 && alongEdge <= 1) places.push_back(det(end, edge) / turn);
    } else if (det(direction, start) == 0) {  // the edge lies on the line
      const auto along = [&](Point p) {
        return (p.x * direction.x + p.y * direction.y) / (direction.x * direction.x + direction.y * direction.y);
      };
      places.push_back(std::max(along(start), along(end)));
    }
  }
  return places;
}

std::optional<double> Polygon::intersectsRay(Point from, Point direction) const {
  const auto places = intersectionsWithRay(from, direction);
  return places.empty() ? std::nullopt : std::optional(std::ranges::min(places));
}

/// Works by ear clipping: it repeatedly cuts off a convex corner whose triangle contains no reflex corner.
std::vector<std::uint32_t> Polygon::triangulate() const {
  if (!isLegal()) return {};
  std::vector<std::uint32_t> ring(vertices_.size()), triangles;
  std::iota(ring.begin(), ring.end(), 0);
  const auto turn = [&](std::uint32_t a, std::uint32_t b, std::uint32_t c) {
    return det(vertices_[b] - vertices_[a], vertices_[c] - vertices_[a]);
  };
  // Cutting off a corner only narrows the angles of its neighbours, so no corner becomes reflex
  // later and this list never has to grow.
  std::vector<std::uint32_t> reflex;
  for (size_t i = 0, count = ring.size(); i < count; ++i)
    if (turn(ring[(i + count - 1) % count], ring[i], ring[(i + 1) % count]) < 0) reflex.push_back(ring[i]);

  // The corner that keeps each one from being cut off: itself, or one that lies in its triangle. This stays true until
  // the blocking corner or a neighbour is gone, so most corners are looked at only once more.
  constexpr auto nobody = std::numeric_limits<std::uint32_t>::max();
  std::vector<std::uint32_t> blocker(ring.size(), nobody);
  std::vector<bool> isCut(ring.size());
  const auto findBlocker = [&](std::uint32_t p, std::uint32_t q, std::uint32_t r) {
    if (turn(p, q, r) < 0) return q;
    // Corners on the triangle's border block it too. Looking at reflex ones is enough: if any
    // corner lies inside, a reflex one does.
    const auto found = std::ranges::find_if(reflex, [&](std::uint32_t i) {
      return i != p && i != q && i != r && turn(p, q, i) >= 0 && turn(q, r, i) >= 0 && turn(r, p, i) >= 0;
    });
    return found == reflex.end() ? nobody : *found;
  };

  size_t next = 0, skipped = 0;
  while (ring.size() > 2) {
    const size_t count = ring.size();
    const std::uint32_t p = ring[(next + count - 1) % count], q = ring[next % count], r = ring[(next + 1) % count];
    if (blocker[q] == nobody || isCut[blocker[q]]) blocker[q] = findBlocker(p, q, r);
    if (blocker[q] == nobody) {
      triangles.insert(triangles.end(), {p, q, r});
      ring.erase(ring.begin() + next % count);
      std::erase(reflex, q);
      isCut[q] = true;
      // Both neighbours now have other triangles, so what was found for them no longer holds.
      blocker[p] = blocker[r] = nobody;
      next %= count;
      skipped = 0;
    } else {
      // After more than a full round without a cut nothing can change any more, so it returns
      // nothing rather than a part.
      if (++skipped > count) return {};
      next = (next + 1) % count;
    }
  }
  return triangles;
}

std::vector<Point> jarvis(std::span<const Point> points) {
  std::vector<Point> hull;
  if (points.size() < 3) return hull;
  const Point start = *std::ranges::min_element(points, {}, [](Point p) { return std::pair(p.x, p.y); });
  Point at = start;
  do {
    Point next = at;
    for (const Point point : points) {
      const double turn = det(next - at, point - at);
      // Picks the point farthest counterclockwise, so that the hull runs clockwise. Of several in
      // one direction the farthest wins, which leaves out points within an edge. As `next` begins
      // at `at`, the first point elsewhere replaces it.
      if (turn < 0 || (turn == 0 && distance(at, point) > distance(at, next))) next = point;
    }
    hull.push_back(at = next);
  } while (at != start && hull.size() < points.size());
  return hull;
}

std::optional<Polygon> Polygon::mergedWith(const Polygon& other) const {
  const auto &ours = vertices_, &theirs = other.vertices_;
  for (size_t i = 0; i < ours.size(); ++i)
    for (size_t k = 0; k < theirs.size(); ++k) {
      // Both run clockwise, so they pass a common edge in opposite directions.
      const size_t afterI = (i + 1) % ours.size(), afterK = (k + 1) % theirs.size();
      if (ours[i] != theirs[afterK] || ours[afterI] != theirs[k]) continue;
      // Follows our corners to the common edge, then theirs except for the two on that edge, then
      // the rest of ours. Two equal squares side by side give 4 + 2 corners, of which the
      // constructor removes the 2 that became straight.
      std::vector<Point> outline(ours.begin(), ours.begin() + i + 1);
      for (size_t n = 2; n < theirs.size(); ++n) outline.push_back(theirs[(k + n) % theirs.size()]);
      outline.insert(outline.end(), ours.begin() + i + 1, ours.end());
      return Polygon(outline);
    }
  return {};
}

std::vector<Polygon> Polygon::splitConvex() const {
  if (isConvex()) return {*this};
  std::vector<Polygon> pieces;
  const auto corners = triangulate();
  for (size_t i = 0; i < corners.size(); i += 3) {
    const Polygon triangle(std::array{vertices_[corners[i]], vertices_[corners[i + 1]], vertices_[corners[i + 2]]});
    // A triangle may be flat, as `triangulate` also cuts off corners with a turn of 0; the
    // constructor leaves it no corners.
    if (triangle.isLegal()) pieces.push_back(triangle);
  }
  for (size_t i = 0; i < pieces.size(); ++i)
    for (size_t k = i + 1; k < pieces.size();) {
      auto merged = pieces[i].mergedWith(pieces[k]);
      if (merged && merged->isLegal() && merged->isConvex()) {
        pieces[i] = std::move(*merged);
        // The next piece slides into place k, so k stays. Pieces passed over are not tried again
        // with the grown one, so the result need not have the fewest pieces.
        pieces.erase(pieces.begin() + k);
      } else {
        ++k;
      }
    }
  return pieces;
}

}  // namespace lib
