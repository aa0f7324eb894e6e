#pragma once
// A line without stamps: an even band with soft edges. It can be drawn piece by piece, as a finger moves.

#include <array>
#include <memory>
#include <optional>
#include <span>

#include "app/painting/base_brush.hpp"

namespace app {

class Band {
 public:
  /// Returns the next piece, as wide as a stamp of the brush and in its colour. Its first point should be the last one
  /// of the piece before. `toMesh` is as in `createMeshFromPoints`. Returns null if the points do not differ.
  std::shared_ptr<engine::Mesh> draw(std::span<const engine::Point>, const BaseBrush&,
                                     const engine::Matrix& toMesh = {});
  /// Makes the next piece the first one of a new line.
  void end() { end_.reset(); }

 private:
  using Section = std::array<engine::Point, 4>;  // across the line: outer edge, solid, solid, outer edge
  std::optional<Section> end_;
};

}  // namespace app
