#pragma once

#include "paper.hpp"

#include <map>
#include <mutex>
#include <optional>
#include <string>

namespace bake {

using Values = std::map<std::string, std::string>;

/// A picture and the place of its drawing's origin in it, in pixels.
struct Made {
  Picture picture;
  double x = 0, y = 0;
};

/// A flat SVG drawing whose names in braces, such as {skin}, are filled in. Each top-level group is a sheet of paper,
/// the lowest first. art/README.md tells the attributes. Four values are not names but options:
///   scale=0.5  size      flip=1  mirrored, with the light still from the upper left      only=a,b  just these sheets
///   window=180x120  only the upper left part
class Drawing {
 public:
  Drawing(std::string svg, const Values& values);

  /// Everything that decides how the picture looks.
  std::string sources() const;
  Made made(class Studio& studio) const;

 private:
  std::string svg, only, window;
  double scale = 1;
  bool flip = false;
};

/// Rolls of paper, made when the first sheet is cut.
class Studio {
 public:
  const Roll& roll();
  const Roll& tile();  ///< its size is that of a seamless paper

 private:
  std::once_flag rollOnce, tileOnce;
  std::optional<Roll> rollPaper, tilePaper;
};

}  // namespace bake
