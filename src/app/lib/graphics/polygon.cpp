/*
 * Answers whether points on the screen lie on a piece of paper. The corners stay in the owner's
 * coordinates and each question converts its point, so the outline follows the owner without being
 * rebuilt. A point is inside when any part contains it, which lets `createExtraTouchArea` widen
 * the outline by merely adding parts.
 */
#include "app/lib/graphics/polygon.hpp"

#include <algorithm>
#include <array>

#include "engine/core/calls.hpp"
#include "engine/graphics/outline.hpp"
#include "engine/graphics/texture.hpp"
#include "engine/run.hpp"
#include "lib/app.hpp"
#include "lib/graphics/images.hpp"
#include "lib/math/geometry.hpp"

namespace app {

using engine::Point;

Poly::Poly(std::span<const Point> vertices, const engine::DisplayObject* owner)
    : parts_{lib::Polygon(vertices)}, owner_(owner) {}

Poly Poly::createByWH(double width, double height, const engine::DisplayObject* owner) {
  const double x = width / 2, y = height / 2;
  return Poly(std::array<Point, 4>{{{-x, -y}, {x, -y}, {x, y}, {-x, y}}}, owner);
}

Poly Poly::createByImage(const std::string& file, const engine::DisplayObject* owner) {
  const auto size = lib::app().images->getImageInfo(file);
  if (!size) throw engine::Error(file);
  std::vector<Point> outline = engine::run().textures->outline(file, 10);
  if (outline.empty()) return createByWH(size->width, size->height, owner);
  // Moves the origin from the picture's top left to its middle: in a picture of 200 by 100, the
  // corner (0, 0) becomes (-100, -50).
  for (Point& corner : outline) corner = corner - Point{size->width / 2, size->height / 2};
  return Poly(outline, owner);
}

Point Poly::toContent(Point own) const { return owner_ ? owner_->toContent(own) : own; }

bool Poly::contains(Point content) const {
  const Point own = owner_ ? owner_->toLocal(content) : content;
  return std::ranges::any_of(parts_, [own](const lib::Polygon& part) { return part.contains(own); });
}

bool Poly::containsByPolygons(std::span<const Poly* const> others, double scale) const {
  const auto covered = std::ranges::count_if(getPolygonVertices(), [&](Point corner) {
    // The others may have different owners, so corners are compared in content coordinates.
    const Point content = toContent(corner * scale);
    return std::ranges::any_of(others, [content](const Poly* other) { return other->contains(content); });
  });
  // Strictly more: of 20 corners, 18 are too few and 19 suffice. Different outlines may cover
  // different corners, and the area between corners is not tested.
  return covered > 0.9 * static_cast<double>(getPolygonVertices().size());
}

Poly Poly::createExtraTouchArea(double distance) const {
  Poly area = *this;
  const auto corners = engine::simplify(getPolygonVertices(), 20);
  for (size_t i = 0; i < corners.size(); ++i) {
    const Point a = corners[i], b = corners[(i + 1) % corners.size()], way = b - a;
    // Points inwards for corners in the order of `createByWH`; the reverse order would lay the
    // strips outside. With distance 20, the edge from (-50, -30) to (50, -30) gets a strip down to
    // y = -10. Where the paper is thinner than that, the strip sticks out beyond the far edge.
    const Point inwards = Point{-way.y, way.x} * (distance / lib::length(way));
    lib::Polygon strip(std::array{a, a + inwards, b + inwards, b});
    if (strip.isLegal()) area.parts_.push_back(std::move(strip));
  }
  return area;
}

}  // namespace app
