#include "lib/graphics/mesh_group.hpp"

#include "engine/core/calls.hpp"
#include "lib/math/geometry.hpp"

namespace lib {
namespace mesh_group {

using engine::Matrix;
using engine::Point;
using Points = std::span<const Point>;

/// Returns the cross-covariance of two lists of points of equal length, without dividing by that length.
Matrix covariance(Points ones, Points others) {
  const Point one = midPoint(ones), other = midPoint(others);
  Matrix sum{.a = 0, .d = 0};
  for (size_t i = 0; i < ones.size(); ++i) {
    const Point p = ones[i] - one, q = others[i] - other;
    sum.a += p.x * q.x;
    sum.b += p.y * q.x;
    sum.c += p.x * q.y;
    sum.d += p.y * q.y;
  }
  return sum;
}

/// Returns the affine transform that takes `from` closest to `to`, by least squares.
Matrix bestFit(Points from, Points to) {
  Matrix fit = covariance(to, from) * covariance(from, from).inverse();
  const Point way = midPoint(to) - fit.apply(midPoint(from));
  fit.tx = way.x;
  fit.ty = way.y;
  return fit;
}

/// Gives the vertices to every mesh in a subtree that has as many.
void bend(engine::DisplayObject& object, Points vertices, const Matrix& toGroup) {
  if (const auto* group = dynamic_cast<engine::Group*>(&object))
    for (const auto& child : group->children()) bend(*child, vertices, toGroup);
  auto* mesh = dynamic_cast<engine::Mesh*>(&object);
  if (!mesh || mesh->vertexCount() != std::ssize(vertices)) return;
  for (size_t i = 0; auto& vertex : mesh->edit()) {
    const Point place = toGroup.apply(vertices[i++]);
    vertex.x = static_cast<float>(place.x);
    vertex.y = static_cast<float>(place.y);
  }
}

}  // namespace mesh_group

MeshGroup::MeshGroup(engine::Size size, std::span<const engine::Point> uvs) {
  for (const auto [u, v] : uvs) flat_.push_back({(u - 0.5) * size.width, (v - 0.5) * size.height});
}

void MeshGroup::setVertices(std::span<const engine::Point> vertices) {
  if (vertices.size() != flat_.size()) throw engine::Error("A mesh keeps the number of its vertices");
  const engine::Matrix fit = mesh_group::bestFit(flat_, vertices);
  setMatrix(fit);
  mesh_group::bend(*this, vertices, fit.inverse());
}

}  // namespace lib
