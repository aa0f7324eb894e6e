#pragma once

#include "picture.hpp"

namespace bake {

/// The strength of each treatment that a sheet gets: 1 is normal and 0 is off.
struct Finish {
  float cut = 1;    // how far the scissors stray from the line
  float grain = 1;  // the roughness of the paper
  float rim = 1;    // the lit and the dark edge of its thickness
  float lift = 1;   // how high it lies above the sheets below, seen in its shadow
};

/// A roll of paper from which sheets are cut. All its noise fields are seamless squares of `size` pixels, which must be
/// a power of two. `unit` is always the number of the sheet's pixels in a unit of the screen.
class Roll {
 public:
  explicit Roll(int size);

  /// Turns a flat coloured shape into a sheet of paper. `seed` chooses the place on the roll.
  void cut(Picture& sheet, const Finish& finish, float unit, uint32_t seed) const;
  /// Does the same for a tile as large as the roll, which still repeats without a seam afterwards.
  void cutTile(Picture& sheet, const Finish& finish, float unit) const;

 private:
  /// The pixel of the roll on which the upper left corner of a sheet's canvas lies.
  struct Place {
    int x = 0, y = 0;
  };
  /// Returns a noise field's value at a point of the canvas, interpolated bilinearly.
  float sample(const Plane& field, Place, float x, float y) const;
  /// Displaces the sheet's pixels a little, as if its outline had been cut by hand.
  void wobble(Picture& sheet, const Finish&, float unit, Place, Edge) const;
  /// Gives the sheet its grain, and a lit and a dark rim.
  void shade(Picture& sheet, const Finish&, float unit, Place) const;

  int size_;
  Plane grain_, strayX_, strayY_;
};

/// Where a sheet's shadow falls: only on the sheets below it, or also on the clear area beside them.
enum class Shadow { onSheets, everywhere };

/// Lays a sheet with its shadow on those below.
void lay(Picture& below, const Picture& sheet, const Finish& finish, float unit, Shadow);

}  // namespace bake
