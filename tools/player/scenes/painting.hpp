#pragma once
// Where the tools of `app/painting` and `lib/math` can be tried out by hand.

#include <memory>
#include <string>

#include "app/painting/base_brush.hpp"
#include "app/screens/my_scene.hpp"

namespace scenes {

class PaintingPage : public app::MyScene {
 protected:
  /// Adds a small button at the top that leads to another scene. Its name is "back" or "next".
  void addWay(const std::string& name, const std::string& scene, double x);
  void addLabel(const std::string& text, engine::Point at, double size = 30);
};

/// A stroke of every brush, and one canvas of each kind. A touch on a stroke takes its brush to the canvases.
class PaintingScene : public PaintingPage {
  void onCreate() override;

  /// A touch on a sample gives its looks to the brush.
  void addSamples(const std::shared_ptr<app::BaseBrush>&);
};

/// A sheet that shows what geometry makes of a drawn shape, pictures with their outlines, and tiles to switch.
class ShapesScene : public PaintingPage {
  void onCreate() override;

  void addSheet();
  void addPictures();
  void addTiles();
};

}  // namespace scenes
