#include "app/painting/paper_edge.hpp"

#include <algorithm>
#include <vector>

#include "engine/graphics/paint.hpp"
#include "engine/run.hpp"
#include "lib/math/geometry.hpp"

namespace app {
namespace paper_edge {

using engine::Point;

constexpr const char* effect = "filter.custom.paper_edge";

/// Across the strip, v is 0 on the outline and 1 at the inner side. So its slope tells which way the edge faces.
const engine::EffectDefinition definition{"filter", "paper_edge", {}, R"(
  vec4 effect(vec2 uv) {
    vec2 inwards = slope(uv.y);
    float perPixel = length(inwards), onPaper = clamp(2.0 * uv.y / perPixel + 1.0, 0.0, 1.0);
    float light = dot(inwards / perPixel, vec2(sqrt(0.5))) * (1.0 - smoothstep(0.0, 1.0, uv.y)) * onPaper;
    return light > 0.0 ? vec4(vec3(0.18 * light), 0.0) : vec4(0.0, 0.0, 0.0, -0.3 * light);
  })"};

/// Returns the unit vector that points into a polygon from its edge between two corners, which are in clockwise order.
Point inwards(Point from, Point to) {
  const Point way = lib::norm(to - from);
  return {-way.y, way.x};
}

}  // namespace paper_edge

std::shared_ptr<engine::Mesh> createPaperEdge(const lib::Polygon& outline) {
  using namespace paper_edge;
  constexpr double width = 6, outside = 2;  // the outermost pixels of the paper reach over its outline
  const std::vector<Point>& corners = outline.vertices();
  const auto count = static_cast<std::uint32_t>(corners.size());
  std::vector<Point> vertices, uvs;
  std::vector<std::uint32_t> indices;
  for (std::uint32_t i = 0; i < count; ++i) {
    const Point corner = corners[i];
    const Point middle = inwards(corners[(i + count - 1) % count], corner) + inwards(corner, corners[(i + 1) % count]);
    const double square = std::max(lib::dot(middle, middle), 1.0);  // 4 on a straight line; 1 bounds a sharp corner
    vertices.insert(vertices.end(), {corner - middle * (2 * outside / square), corner + middle * (2 * width / square)});
    uvs.insert(uvs.end(), {{0, -outside / width}, {0, 1}});
    const std::uint32_t here = 2 * i, next = 2 * ((i + 1) % count);
    indices.insert(indices.end(), {here, next, next + 1, here, next + 1, here + 1});
  }
  auto edge = std::make_shared<engine::Mesh>(std::move(vertices), std::move(indices), std::move(uvs));
  auto& effects = *engine::run().effects;
  if (!effects.find(effect)) effects.define(definition);
  edge->setEffect(effect);
  edge->setBlend(engine::Blend::srcAtop);
  edge->setPosition(edge->offset());
  edge->setBoxless(true);
  return edge;
}

}  // namespace app
