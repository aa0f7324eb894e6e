#pragma once
// Where to push a thing of several bodies so that it does not turn.

#include <vector>

#include "engine/physics/physics.hpp"

namespace lib {

/// In the coordinates that the bodies live in. Throws unless one of them has a mass.
engine::Point getMassCenter(const std::vector<engine::BodyRef>& members);

}  // namespace lib
