#pragma once

#include <filesystem>
#include <vector>

#include "picture.hpp"

namespace bake {

/// A finished picture in a collage. `x` and `y` are its middle in the collage's pixels; a negative scale mirrors it.
struct Snippet {
  std::filesystem::path file;
  double x = 0, y = 0, scaleX = 1, scaleY = 1;
};

/// Lays PNG pictures on each other, the lowest first, each with its shadow on those below.
Picture collage(const std::vector<Snippet>& snippets, int width, int height);

}  // namespace bake
