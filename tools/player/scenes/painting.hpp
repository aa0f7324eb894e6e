#pragma once
// Where the tools of `app/painting` and `lib/math` can be tried out by hand.

#include <vector>

#include "app/painting/base_canvas.hpp"
#include "app/screens/my_scene.hpp"
#include "lib/math/map.hpp"

namespace scenes {

/// A stroke of every brush, and one canvas of each kind. A touch on a stroke takes its brush to the canvases.
class PaintingScene : public app::MyScene {
  void onCreate() override;

  void addSamples();
  void addCanvas(const char* name, std::shared_ptr<app::BaseCanvas>);

  std::shared_ptr<app::BaseBrush> brush_;
  int canvases_ = 0;
};

/// A sheet that shows what geometry makes of a drawn shape, pictures with their outlines, and tiles to switch.
class ShapesScene : public app::MyScene {
  void onCreate() override;

  void addSheet();
  void addPictures();
  void addTiles();
};

}  // namespace scenes
