#pragma once
// What the player writes about a run: pictures, the display tree, numbers.

#include <ostream>
#include <string>
#include <vector>

#include "engine/display/object.hpp"
#include "engine/run.hpp"

namespace player {

/// What the window shows now.
[[nodiscard]] bool writeShot(const std::string& file, engine::Run&);
void writeTree(std::ostream&, const engine::DisplayObject&);
/// `work`: milliseconds of each frame since the last time.
void writeStats(std::ostream&, engine::Run&, std::vector<double> work);

}  // namespace player
