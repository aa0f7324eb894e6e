#pragma once
// Stamps along lines, each drawing one mesh.

#include <memory>
#include <span>

#include "app/lib/graphics/brushes/base_brush.hpp"

namespace app {

/// A stamp at each position; nothing without any. `toMesh` leads from the positions' coordinates to the mesh's parent,
/// and each square goes that way with its position.
std::shared_ptr<engine::Mesh> createMeshFromPoints(std::span<const engine::Point>, const BaseBrush&,
                                                   const engine::Matrix& toMesh = {});

/// Dashes 16 units long and 16 apart, stamped every `interpolation` units.
std::shared_ptr<engine::Mesh> createDottedMesh(std::span<const engine::Point> line, double interpolation,
                                               const BaseBrush&);

}  // namespace app
