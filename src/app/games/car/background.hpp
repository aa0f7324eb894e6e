#pragma once
// What lies behind a road: the sky with its sun, clouds that drift over it, and far mountains.

#include <memory>
#include <vector>

#include "engine/display/shapes.hpp"
#include "lib/graphics/camera.hpp"

namespace app {

class Background {
 public:
  /// Puts the sky behind everything in the group, and the clouds on top.
  explicit Background(engine::Group&);

  const std::shared_ptr<engine::Group> cloud1;

  void addToCamera(lib::Camera&) const;
  /// Lets the clouds drift for so many ms. One that has left on the right comes back on the left.
  void update(double delta);

 private:
  struct Cloud {
    std::shared_ptr<engine::Image> image;
    double speed;  // units a second
  };
  static double randomSpeed();
  /// Adds the sun, which stands still, however long the road is.
  void addSun(engine::Group&);
  void addClouds();
  /// Adds the far mountains, which pass by slowly.
  void addMountains();

  const std::shared_ptr<engine::Group> mountains1_;

  std::vector<Cloud> clouds_;
  double xMin_, xMax_;  // the edges of the band in which they drift, on the screen
};

}  // namespace app
