#pragma once

#include <map>
#include <mutex>
#include <optional>
#include <string>

#include "paper.hpp"

namespace bake {

using Values = std::map<std::string, std::string>;

/// A picture and the place of its drawing's origin in it, in pixels.
struct Rendering {
  Picture picture;
  double x = 0, y = 0;
};

/// The rolls of paper that all threads share. Each is made at its first use.
class Studio {
 public:
  const Roll& roll();
  /// Returns the roll that is as large as a seamless paper.
  const Roll& tile();

 private:
  std::once_flag rollOnce_, tileOnce_;
  std::optional<Roll> roll_, tile_;
};

/// A flat SVG drawing whose names in braces, such as {skin}, are filled in. Each top-level group is a sheet of paper,
/// the lowest first. art/README.md tells the attributes. Four of the values are options:
///   scale=0.5        renders it at that size
///   flip=1           mirrors it, with the light still from the upper left
///   only=a,b         renders just these sheets
///   window=180x120   keeps only that many pixels of the upper left corner
class Drawing {
 public:
  /// Throws for a name that has no value.
  Drawing(std::string svg, const Values& values);

  /// Returns a text that holds everything that decides how the picture looks.
  std::string sources() const;
  Rendering render(Studio& studio) const;

 private:
  std::string svg_, only_, window_;
  double scale_ = 1;
  bool flip_ = false;
};

}  // namespace bake
