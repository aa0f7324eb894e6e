#include "app/painting/poly.hpp"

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
    : edges_{lib::Polygon(vertices)}, owner_(owner) {}

Poly Poly::createByWH(double width, double height, const engine::DisplayObject* owner) {
  const double x = width / 2, y = height / 2;
  return Poly(std::array<Point, 4>{{{-x, -y}, {x, -y}, {x, y}, {-x, y}}}, owner);
}

Poly Poly::createByImage(const std::string& file, const engine::DisplayObject* owner,
                         std::optional<engine::Size> size) {
  const auto pixels = lib::app().images->getImageInfo(file);
  if (!pixels) throw engine::Error(file);
  const auto [width, height] = size.value_or(*pixels);
  const engine::Matrix toOwner{width / pixels->width, 0, 0, height / pixels->height, -width / 2, -height / 2};
  constexpr double deviation = 3;  // in units; more would miss a good share of something as thin as an eyebrow
  std::vector<lib::Polygon> edges;
  for (std::vector<Point> edge : engine::run().textures->outlines(file, deviation / toOwner.a)) {
    for (Point& corner : edge) corner = toOwner.apply(corner);
    edges.emplace_back(edge);
  }
  std::ranges::sort(edges, std::greater(), &lib::Polygon::area);
  Poly poly = createByWH(width, height, owner);
  if (!edges.empty()) poly.edges_ = std::move(edges);
  return poly;
}

Point Poly::toContent(Point own) const { return owner_ ? owner_->toContent(own) : own; }

bool Poly::contains(Point content) const {
  const Point own = owner_ ? owner_->toLocal(content) : content;
  const auto around = [own](const lib::Polygon& polygon) { return polygon.contains(own); };
  return std::ranges::count_if(edges_, around) % 2 || std::ranges::any_of(extras_, around);
}

bool Poly::containsByPolygons(std::span<const Poly* const> others, double scale) const {
  const auto covered = std::ranges::count_if(getPolygonVertices(), [&](Point corner) {
    const Point content = toContent(corner * scale);
    return std::ranges::any_of(others, [content](const Poly* other) { return other->contains(content); });
  });
  return covered > 0.9 * static_cast<double>(getPolygonVertices().size());
}

Poly Poly::createExtraTouchArea(double distance) const {
  Poly area = *this;
  area.extras_ = edges_;
  const auto corners = engine::simplify(getPolygonVertices(), 20);
  for (size_t i = 0; i < corners.size(); ++i) {
    const Point a = corners[i], b = corners[(i + 1) % corners.size()], way = b - a;
    const Point inwards = Point{-way.y, way.x} * (distance / lib::length(way));
    lib::Polygon strip(std::array{a, a + inwards, b + inwards, b});
    if (strip.isLegal()) area.extras_.push_back(std::move(strip));
  }
  return area;
}

}  // namespace app
