#pragma once

#include "picture.hpp"

namespace bake {

/// How a sheet is treated; 1 is normal, 0 is off.
struct Finish {
  float cut = 1;    ///< how far the scissors stray from the line
  float grain = 1;  ///< roughness of the paper
  float rim = 1;    ///< the lit and the dark edge of its thickness
  float lift = 1;   ///< how high it lies above the sheets below, seen in its shadow
};

/// A roll of paper from which sheets are cut. All its fields are seamless squares of `size` pixels, a power of two.
class Roll {
 public:
  explicit Roll(int size);

  /// Turns a flat coloured shape into a sheet of paper. `unit` is the number of pixels in a pixel of the finished
  /// screen; `seed` chooses the place of the roll. A seamless sheet is cut as one whole tile.
  void cut(Picture& sheet, const Finish& finish, float unit, uint32_t seed, bool seamless = false) const;

 private:
  int size;
  Plane grain, strayX, strayY;
};

/// Lays a sheet on those below, with its shadow. The shadow falls beside them only when it is `free`.
void lay(Picture& below, const Picture& sheet, const Finish& finish, float unit, bool free);

}  // namespace bake
