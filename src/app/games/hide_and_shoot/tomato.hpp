#pragma once
// The tomatoes that the child and the characters throw at each other.

#include "engine/display/shapes.hpp"
#include "lib/context.hpp"

namespace app::hide_and_shoot {

/// Makes tomatoes and splashes. It keeps their pictures loaded, so that no throw has to wait for a file.
class Tomatoes {
 public:
  /// Tomatoes and splashes go into `shootGroup`, and all points are in its coordinates.
  Tomatoes(lib::Context&, engine::Group& shootGroup);

  /// Adds a tomato on top of the group. The caller lets it fly and removes it.
  std::shared_ptr<engine::Image> add(engine::Point, double scale) const;
  /// Adds a splash, with its sound. It grows to `scale`, fades for `fadeTime` ms and removes itself.
  void splash(engine::Point, double scale, double fadeTime) const;

 private:
  lib::Context& ctx_;
  engine::Group& shootGroup_;
  engine::TextureRef tomato_, juice_;
};

}  // namespace app::hide_and_shoot
