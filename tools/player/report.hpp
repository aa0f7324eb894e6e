#pragma once
// What the player tells about a run: pictures, the display tree, numbers.

#include <ostream>
#include <string>
#include <vector>

#include "engine/display/object.hpp"
#include "engine/run.hpp"

namespace player {

/// Draws the stage as it stands now and writes it as a PNG file. Returns false when the file can't be written.
[[nodiscard]] bool writeShot(const std::string& file, engine::Run&);
/// Tells whether the window, which is drawn anew for this, has looked the same before.
[[nodiscard]] bool showsStage(engine::Run&);
/// Writes one line for each object, children indented. Its `box` is in content units, before any clipping.
void writeTree(std::ostream&, const engine::DisplayObject&);
/// Writes the counts of all that is alive, and the median and the 95th percentile of `frameTimes`, which are in ms.
void writeStats(std::ostream&, engine::Run&, std::vector<double> frameTimes);

}  // namespace player
