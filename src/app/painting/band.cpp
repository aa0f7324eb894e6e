#include "app/painting/band.hpp"

#include <algorithm>
#include <vector>

#include "engine/graphics/texture.hpp"
#include "engine/run.hpp"
#include "lib/math/geometry.hpp"

namespace app {

using engine::Point;

std::shared_ptr<engine::Mesh> Band::draw(std::span<const Point> points, const BaseBrush& brush,
                                         const engine::Matrix& toMesh) {
  const double half = brush.size() / 2, outer = half + std::min(3.0, half);
  std::vector<Point> corners, uvs;
  std::vector<std::uint32_t> indices;
  const auto add = [&](const Section& section) {
    for (const Point corner : section) corners.push_back(toMesh.apply(corner));
    uvs.insert(uvs.end(), {{0, 0.5}, {0.5, 0.5}, {0.5, 0.5}, {0, 0.5}});
  };
  for (const Point point : points) {
    const Point from = last_.value_or(point), way = point - from;
    if (!last_) last_ = point;
    if (lib::length(way) < 1e-4) continue;
    const Point side = Point{-way.y, way.x} * (1 / lib::length(way));
    const auto across = [&](Point at) {
      return Section{at + side * outer, at + side * half, at - side * half, at - side * outer};
    };
    if (corners.empty()) add(end_.value_or(across(from)));
    end_ = across(point);
    last_ = point;
    for (auto first = static_cast<std::uint32_t>(corners.size()) - 4, k = first; k < first + 3; ++k)
      indices.insert(indices.end(), {k, k + 1, k + 4, k + 1, k + 4, k + 5});
    add(*end_);
  }
  if (corners.empty()) return nullptr;
  auto mesh = std::make_shared<engine::Mesh>(std::move(corners), std::move(indices), std::move(uvs));
  mesh->setPosition(mesh->offset());
  mesh->setFill(engine::run().textures->load(BaseBrush::defaultFill));
  mesh->setColor(brush.color);
  mesh->setBlend(brush.blend());
  return mesh;
}

}  // namespace app
