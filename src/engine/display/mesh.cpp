#include <algorithm>
#include <tuple>

#include "engine/core/calls.hpp"
#include "engine/display/shapes.hpp"

namespace engine {

Mesh::Mesh(std::vector<Point> vertices, std::vector<std::uint32_t> indices, std::vector<Point> uvs)
    : Shape(Outline::mesh), indices_(std::move(indices)), cutsPicture_(uvs.empty()) {
  if (!uvs.empty() && uvs.size() != vertices.size()) throw Error("A mesh needs one texture coordinate for each vertex");
  if (indices_.size() % 3 != 0) throw Error("A mesh needs three indices for each triangle");
  for (auto index : indices_)
    if (index >= vertices.size()) throw Error("A mesh has no vertex " + std::to_string(index));

  Bounds box;
  for (Point p : vertices) box.add(p);
  if (!box.empty()) offset_ = box.centre();
  vertices_.reserve(vertices.size());
  for (size_t i = 0; i < vertices.size(); ++i) {
    const Point p = vertices[i] - offset_;
    const Point uv = uvs.empty() ? Point{box.width() > 0 ? p.x / box.width() + 0.5 : 0,
                                         box.height() > 0 ? p.y / box.height() + 0.5 : 0}
                                 : uvs[i];
    vertices_.push_back(
        {static_cast<float>(p.x), static_cast<float>(p.y), static_cast<float>(uv.x), static_cast<float>(uv.y)});
  }
}

Point Mesh::vertex(int index) const {
  const Vertex& v = vertices_.at(index);
  return Point{v.x, v.y} + offset_;
}

void Mesh::setVertex(int index, Point p) {
  Vertex& v = vertices_.at(index);
  v.x = static_cast<float>(p.x - offset_.x);
  v.y = static_cast<float>(p.y - offset_.y);
  edit();
}

Point Mesh::uv(int index) const { return {vertices_.at(index).u, vertices_.at(index).v}; }

void Mesh::setUv(int index, Point uv) {
  Vertex& v = vertices_.at(index);
  v.u = static_cast<float>(uv.x);
  v.v = static_cast<float>(uv.y);
  repaint();
}

std::span<Mesh::Vertex> Mesh::edit() {
  boxed_ = false;
  resized();
  repaint();
  return vertices_;
}

const Mesh::Rim& Mesh::rim() const {
  if (rim_) return *rim_;
  rim_ = std::make_unique<Rim>();
  struct Side {
    std::uint32_t low, high, inside;
    bool operator<(const Side& other) const { return std::tie(low, high) < std::tie(other.low, other.high); }
  };
  std::vector<Side> sides;
  for (size_t i = 0; i < indices_.size(); i += 3)
    for (int k = 0; k < 3; ++k) {
      const auto [low, high] = std::minmax(indices_[i + k], indices_[i + (k + 1) % 3]);
      sides.push_back({low, high, indices_[i + (k + 2) % 3]});
    }
  std::sort(sides.begin(), sides.end());

  constexpr auto none = std::numeric_limits<std::uint32_t>::max();
  std::vector<std::uint32_t> places(vertices_.size(), none);
  const auto place = [&](std::uint32_t vertex) {
    if (places[vertex] == none) {
      places[vertex] = static_cast<std::uint32_t>(rim_->vertices.size());
      rim_->vertices.push_back(vertex);
    }
    return places[vertex];
  };
  for (auto side = sides.begin(); side != sides.end();) {
    const auto next = std::upper_bound(side, sides.end(), *side);
    if (next - side == 1) rim_->edges.push_back({place(side->low), place(side->high), side->inside});
    side = next;
  }
  return *rim_;
}

Bounds Mesh::localBounds() const {
  if (!boxed_) {
    box_ = {};
    for (const Vertex& v : vertices_) box_.add(Point{v.x, v.y});
    if (vertices_.empty()) box_.add(Point{});
    boxed_ = true;
  }
  return box_;
}

}  // namespace engine
