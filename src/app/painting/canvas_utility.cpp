#include "app/painting/canvas_utility.hpp"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <random>
#include <vector>

#include "engine/run.hpp"
#include "lib/math/geometry.hpp"

namespace app {

using engine::Point;

std::shared_ptr<engine::Mesh> createMeshFromPoints(std::span<const Point> points, const BaseBrush& brush,
                                                   const engine::Matrix& toMesh) {
  if (points.empty()) return nullptr;
  std::vector<Point> corners, uvs;
  std::vector<std::uint32_t> indices;
  corners.reserve(points.size() * 4);
  uvs.reserve(points.size() * 4);
  indices.reserve(points.size() * 6);
  std::uniform_real_distribution<double> anyAngle(-std::numbers::pi, std::numbers::pi);
  for (const Point centre : points) {
    Point side{brush.size() / 2, 0};  // from the middle of the square to the middle of its right side
    if (brush.randomDirection()) {
      const double angle = anyAngle(engine::run().random);
      side = Point{std::cos(angle), std::sin(angle)} * side.x;
    }
    const auto first = static_cast<std::uint32_t>(corners.size());
    for (const Point uv : {Point{0, 0}, Point{0, 1}, Point{1, 0}, Point{1, 1}}) {
      const double x = 2 * uv.x - 1, y = 2 * uv.y - 1;
      corners.push_back(toMesh.apply({centre.x + side.x * x - side.y * y, centre.y + side.y * x + side.x * y}));
      uvs.push_back(uv);
    }
    indices.insert(indices.end(), {first, first + 1, first + 2, first + 1, first + 2, first + 3});
  }
  auto mesh = std::make_shared<engine::Mesh>(std::move(corners), std::move(indices), std::move(uvs));
  mesh->setPosition(mesh->offset());
  brush.apply(*mesh);
  return mesh;
}

std::shared_ptr<engine::Mesh> createDottedMesh(std::span<const Point> line, double interpolation,
                                               const BaseBrush& brush) {
  const auto samples = lib::linearInterpolation(line, interpolation);
  constexpr double dashLength = 16;
  const auto dash = std::max<size_t>(1, std::lround(dashLength / interpolation));  // in samples
  std::vector<Point> stamps;
  for (size_t i = 0; i < samples.size(); ++i)
    if (i % (2 * dash) <= dash) stamps.push_back(samples[i]);
  return createMeshFromPoints(stamps, brush);
}

}  // namespace app
