#pragma once
// Water that runs, splashes and settles. It consists of round bodies without friction, and is drawn as one surface:
// the drops are soft dots in a small canvas, and the shader effect `liquid` fills where they are dense.
//
// A level has one liquid. When that has too many drops, the oldest ones make room for the next.

#include <vector>

#include "engine/display/shapes.hpp"
#include "engine/graphics/texture.hpp"
#include "levels/triggers/context.hpp"

namespace levels {

class Liquid {
 public:
  static constexpr int mostDrops = 400;

  /// The water is drawn directly in front of an object of the level. The context must hold it, and the physics world
  /// must run.
  Liquid(LevelActionContext&, engine::DisplayObject& behind);
  Liquid(const Liquid&) = delete;
  ~Liquid();

  /// Fills a box with drops, which then fall. The larger the box, the larger are the drops. It is in the coordinates of
  /// the level's sprites.
  void pour(const engine::Bounds&);
  int count() const;

 private:
  /// The drops of one block. They wait while it lies far from the screen.
  struct Pool {
    engine::Point place;
    std::vector<std::shared_ptr<engine::Image>> drops;
    bool waits = false;
  };
  void makeRoom(int drops);
  void addDrop(Pool&, engine::Point, double radius);
  void dropWhatIsLost(Pool&) const;
  void waitOffScreen(Pool&) const;
  void draw();

  const std::shared_ptr<engine::Group> ground_;  // holds the sprites among which the water runs
  std::shared_ptr<engine::CanvasTexture> canvas_;
  std::shared_ptr<engine::Group> drops_;     // in the canvas, transformed as the ground is on the screen
  std::shared_ptr<engine::Rectangle> view_;  // shows the canvas on the ground
  engine::TextureRef dot_;
  std::vector<Pool> pools_;
  engine::ScopedSubscription frames_;
};

}  // namespace levels
