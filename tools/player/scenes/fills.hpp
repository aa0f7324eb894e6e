#pragma once
// Pictures filled with paper and with each other.

#include "engine/display/sprite.hpp"
#include "painting.hpp"

namespace scenes {

/// Returns a sheet whose only frame, of the given size, is the middle of a picture. A picture that is too small counts
/// as just large enough.
engine::Sheet createImageSheetFill(engine::TextureRef, engine::Size picture, engine::Size frame);
/// Returns a mesh of two triangles that shows the middle of a texture, which counts as `fill` units large.
std::shared_ptr<engine::Mesh> createQuadMesh(engine::Size, const engine::TextureRef&, engine::Size fill);

/// A star that a finger fills with colour, two windows on a sheet of paper, and hats that take another paper at a touch
/// while their outline is drawn.
class FillsScene : public PaintingPage {
  void onCreate() override;

  void addStar();
  void addWindows();
  void addHats();
};

}  // namespace scenes
