#include "app/painting/mesh_utility.hpp"

#include <vector>

namespace app::MeshUtility {
namespace {

std::shared_ptr<engine::Mesh> ofTriangles(std::span<const lib::Polygon* const> polygons) {
  std::vector<engine::Point> corners;
  std::vector<std::uint32_t> indices;
  for (const lib::Polygon* polygon : polygons) {
    const auto first = static_cast<std::uint32_t>(corners.size());
    for (const auto index : polygon->triangulate()) indices.push_back(first + index);
    corners.insert(corners.end(), polygon->vertices().begin(), polygon->vertices().end());
  }
  if (indices.empty()) return nullptr;
  auto mesh = std::make_shared<engine::Mesh>(std::move(corners), std::move(indices));
  mesh->setPosition(mesh->offset());
  return mesh;
}

}  // namespace

std::shared_ptr<engine::Mesh> create(const lib::Polygon& polygon) {
  const lib::Polygon* const one[] = {&polygon};
  return ofTriangles(one);
}

std::shared_ptr<engine::Mesh> createByImage(const std::string& file, double coarseness, double scale) {
  return create(lib::Polygon(Poly::genOutlineByImage(file, coarseness, scale)));
}

std::shared_ptr<engine::Mesh> createByPSD(const std::string& pathFile, double scale) {
  return create(lib::Polygon(Poly::genOutlineByPSD(pathFile, scale)));
}

std::shared_ptr<engine::Mesh> createMeshPolygons(std::span<const Poly> shapes) {
  std::vector<const lib::Polygon*> polygons;
  for (const Poly& shape : shapes) polygons.push_back(&shape.polygon());
  return ofTriangles(polygons);
}

}  // namespace app::MeshUtility
