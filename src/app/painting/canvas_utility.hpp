#pragma once
// Turns points and lines into stamps of a brush. All stamps of a call are one mesh, which is in no group yet.

#include <memory>
#include <span>

#include "app/painting/base_brush.hpp"

namespace app {

/// Returns a mesh with a stamp at each point, or null if there are no points. `toMesh` transforms the stamps, with
/// their size and angle, from the points' coordinates into those of the mesh's future parent.
std::shared_ptr<engine::Mesh> createMeshFromPoints(std::span<const engine::Point>, const BaseBrush&,
                                                   const engine::Matrix& toMesh = {});

/// Returns a dashed line. The dashes are 16 units long and 16 apart, and have a stamp every `interpolation` units.
std::shared_ptr<engine::Mesh> createDottedMesh(std::span<const engine::Point> line, double interpolation,
                                               const BaseBrush&);

}  // namespace app
