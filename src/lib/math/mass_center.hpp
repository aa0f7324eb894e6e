#pragma once
// The common centre of mass of several bodies. A push at that point moves them without turning them.

#include <vector>

#include "engine/physics/physics.hpp"

namespace lib {

/// Returns the point in the physics world's coordinates. Throws if none of the bodies has a mass.
engine::Point getMassCenter(const std::vector<engine::BodyRef>& members);

}  // namespace lib
