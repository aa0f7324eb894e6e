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
  /// Returns the line's way on through these points, as wide as a stamp of the brush and in its colour. `toMesh` is as
  /// in `createMeshFromPoints`. Returns null as long as there is no way to go.
  std::shared_ptr<engine::Mesh> draw(std::span<const engine::Point>, const BaseBrush&,
                                     const engine::Matrix& toMesh = {});
  /// Makes the next piece the first one of a new line.
  void end() {
    last_.reset();
    end_.reset();
  }

 private:
  using Section = std::array<engine::Point, 4>;  // across the line: outer edge, solid, solid, outer edge
  std::optional<engine::Point> last_;
  std::optional<Section> end_;
};

}  // namespace app
