#pragma once
// The slowly turning backdrop of the dance games. There are two, and each new game takes the other one.

#include "engine/display/shapes.hpp"

namespace app {

class BackgroundManager {
 public:
  /// The picture goes on top of `parent`, large enough to cover the screen at every angle.
  explicit BackgroundManager(engine::Group& parent);

  /// Turns it by as much as `delta` ms of play are worth.
  void update(double delta);

 private:
  std::shared_ptr<engine::Image> image_;
};

}  // namespace app
