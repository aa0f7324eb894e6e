#pragma once

#include "picture.hpp"

#include <filesystem>
#include <vector>

namespace bake {

/// A finished picture laid on others: its middle, in pixels of the whole, and its size (below 0 mirrored).
struct Snippet {
  std::filesystem::path file;
  double x = 0, y = 0, scaleX = 1, scaleY = 1;
};

/// Lays PNG pictures on each other, the lowest first, each with its shadow on those below.
Picture collage(const std::vector<Snippet>& snippets, int width, int height);

}  // namespace bake
