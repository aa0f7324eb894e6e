#pragma once
// Where a dropped part may stay, and when a character has enough parts or too many. The rules change nothing: their
// callers move the parts and play the sounds. All points and boxes are in content coordinates.

#include <functional>
#include <span>

#include "app/character/part_type.hpp"

namespace app {

/// Something that a face part can be put on: a paper of the head, or a hair or horn that carries a hat or horn.
struct Ground {
  engine::Point origin;
  double height = 0;
  std::function<bool(engine::Point)> contains;
};

/// Whether a face part with its origin at `origin` lies on the head. Hair, horns and hats need only touch a ground when
/// they sit at or above its origin, ears also a little below it, and beards when they sit at or below it. Everything
/// else needs its origin on a ground.
bool checkRegion(PartType, engine::Point origin, engine::Size, std::span<const Ground>);

/// Whether a head, a body or a limb with its origin at `origin` lies in the work region. The edge counts as inside, and
/// bodies and limbs get one unit more.
bool checkWorkRegion(PartType, engine::Point origin, const engine::Bounds& region);

/// Returns the shift that brings a box into the region, or (0, 0) if it lies inside. A box that is larger than the
/// region meets the left or the upper edge.
engine::Point pushIntoRegion(const engine::Bounds& box, const engine::Bounds& region);

/// Whether a character may keep `count` parts of the type. If not, the oldest one goes.
inline bool checkQuantity(PartType type, int count) { return count <= traits(type).max; }
/// Whether `count` parts of the type are enough to go on to the next step.
inline bool checkComplete(PartType type, int count) { return count >= traits(type).min; }

}  // namespace app
