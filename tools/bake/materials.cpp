/*
 * Turns each "paper" line into two pictures drawn from the paper.svg beside its list, differing in
 * scale and window.
 */
#include "materials.hpp"

#include <stdexcept>

namespace bake {

void orderMaterials(const std::vector<Line>& lines, Assets& assets) {
  for (const Line& line : lines) {
    if (line.words[0] != "paper") continue;
    assets.makeFor(line.place, [&] {
      if (line.words.size() != 2) throw std::runtime_error("a paper needs one name");
      assets.picture("images/textures/large/" + line.words[1] + ".jpg", line.drawing("paper"));
      // These two values override a scale or window given in the line itself.
      assets.picture("images/textures/thumbnail/" + line.words[1] + ".jpg",
                     line.drawing("paper", {{"scale", "0.5"}, {"window", "180x120"}}));
    });
  }
}

}  // namespace bake
