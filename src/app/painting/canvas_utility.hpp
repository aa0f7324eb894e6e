#pragma once
// Turns points and lines into stamps of a brush. All stamps of a call are one mesh, which is in no group yet.

#include <memory>
#include <span>

#include "app/painting/base_brush.hpp"

namespace app {

/// Returns a mesh with a stamp at each point, or null if there are no points. `toMesh` transforms the stamps, with
/// their size and angle, from the points' coordinates into those of the mesh's future parent. If the brush turns its
/// stamps along the line, a lone one is turned to `heading`.
std::shared_ptr<engine::Mesh> createMeshFromPoints(std::span<const engine::Point>, const BaseBrush&,
                                                   const engine::Matrix& toMesh = {}, engine::Point heading = {});
/// Returns a copy of a mesh of stamps, in the look of another brush. Places and sizes stay.
std::shared_ptr<engine::Mesh> cloneMesh(const engine::Mesh& stamps, const BaseBrush&);

/// Returns a line with a stamp at each of its corners and every `interpolation` units between them.
std::shared_ptr<engine::Mesh> createContourMesh(std::span<const engine::Point> line, double interpolation,
                                                const BaseBrush&);

/// Returns a dashed line. The dashes are 16 units long and 16 apart, and have a stamp every `interpolation` units.
std::shared_ptr<engine::Mesh> createDottedMesh(std::span<const engine::Point> line, double interpolation,
                                               const BaseBrush&);

/// Returns a thin grey brush for outlines.
BaseBrush defaultDottedLineBrush();

}  // namespace app
