#include "app/painting/canvas_utility.hpp"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <random>
#include <vector>

#include "engine/run.hpp"
#include "lib/graphics/color.hpp"
#include "lib/math/geometry.hpp"

namespace app {

using engine::Point;

namespace canvas_utility {

/// Takes the four corners of each stamp: top left, bottom left, top right, bottom right.
std::shared_ptr<engine::Mesh> makeStamps(std::vector<Point> corners, const BaseBrush& brush) {
  if (corners.empty()) return nullptr;
  std::vector<Point> uvs;
  std::vector<std::uint32_t> indices;
  uvs.reserve(corners.size());
  indices.reserve(corners.size() / 4 * 6);
  for (std::uint32_t first = 0; first < corners.size(); first += 4) {
    uvs.insert(uvs.end(), {{0, 0}, {0, 1}, {1, 0}, {1, 1}});
    indices.insert(indices.end(), {first, first + 1, first + 2, first + 1, first + 2, first + 3});
  }
  auto mesh = std::make_shared<engine::Mesh>(std::move(corners), std::move(indices), std::move(uvs));
  mesh->setPosition(mesh->offset());
  brush.apply(*mesh);
  return mesh;
}

/// Returns where the line goes at one of its points.
Point headingAt(std::span<const Point> line, size_t i, Point ofLonePoint) {
  if (i + 1 < line.size()) return line[i + 1] - line[i];
  return i > 0 ? line[i] - line[i - 1] : ofLonePoint;
}

}  // namespace canvas_utility

std::shared_ptr<engine::Mesh> createMeshFromPoints(std::span<const Point> points, const BaseBrush& brush,
                                                   const engine::Matrix& toMesh, Point heading) {
  std::vector<Point> corners;
  corners.reserve(points.size() * 4);
  std::uniform_real_distribution<double> anyAngle(-std::numbers::pi, std::numbers::pi);
  for (size_t i = 0; i < points.size(); ++i) {
    Point side{brush.size() / 2, 0};  // from the middle of the square to the middle of its right side
    if (brush.trackDirection() || brush.randomDirection()) {
      const Point way = canvas_utility::headingAt(points, i, heading);
      const double angle = brush.trackDirection() ? std::atan2(way.y, way.x) : anyAngle(engine::run().random);
      side = Point{std::cos(angle), std::sin(angle)} * side.x;
    }
    for (const Point corner : {Point{-1, -1}, Point{-1, 1}, Point{1, -1}, Point{1, 1}})
      corners.push_back(toMesh.apply(
          points[i] + Point{side.x * corner.x - side.y * corner.y, side.y * corner.x + side.x * corner.y}));
  }
  return canvas_utility::makeStamps(std::move(corners), brush);
}

std::shared_ptr<engine::Mesh> cloneMesh(const engine::Mesh& stamps, const BaseBrush& brush) {
  std::vector<Point> corners;
  for (int i = 0; i < stamps.vertexCount(); ++i) corners.push_back(stamps.vertex(i));
  return canvas_utility::makeStamps(std::move(corners), brush);
}

std::shared_ptr<engine::Mesh> createContourMesh(std::span<const Point> line, double interpolation,
                                                const BaseBrush& brush) {
  return createMeshFromPoints(lib::linearInterpolation(line, interpolation), brush);
}

BaseBrush defaultDottedLineBrush() {
  BaseBrush brush;
  brush.loadPreset(brushPreset("brushContour"));
  brush.color = lib::hexColor("#66666666");
  brush.setSize(4);
  return brush;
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
