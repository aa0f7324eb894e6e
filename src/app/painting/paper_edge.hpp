#pragma once
// The edge of a cut piece of paper: a lit rim where it faces the upper left of the screen, however the paper is turned,
// and a dark one on the other side. It looks like the rims that drawn papers have in their pictures.
//
//   piece.insert(createPaperEdge(outline));

#include <memory>

#include "engine/display/shapes.hpp"
#include "lib/math/polygon.hpp"

namespace app {

/// Returns the edge of paper with this outline. It stands where the outline does and does not count in its group's box.
std::shared_ptr<engine::Mesh> createPaperEdge(const lib::Polygon&);

}  // namespace app
