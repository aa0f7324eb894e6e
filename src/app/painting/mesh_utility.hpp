#pragma once
// Meshes in the form of outlines. They stand where the outline does.

#include <memory>
#include <span>
#include <string>

#include "app/painting/poly.hpp"
#include "engine/display/shapes.hpp"

namespace app::MeshUtility {

/// Returns null for a polygon that can't be cut into triangles, such as one that crosses itself.
std::shared_ptr<engine::Mesh> create(const lib::Polygon&);
// These return the form of a picture or of a path file, around its centre; see `Poly`.
std::shared_ptr<engine::Mesh> createByImage(const std::string& file, double coarseness = 2, double scale = 1);
std::shared_ptr<engine::Mesh> createByPSD(const std::string& pathFile, double scale = 1);
/// Returns one mesh of several outlines of one owner, or null if there is nothing to show.
std::shared_ptr<engine::Mesh> createMeshPolygons(std::span<const Poly>);

}  // namespace app::MeshUtility
