#pragma once
// A fuse that burns down to a bomb. `games/time_bar` is the quieter way to show the time that is left.
//
//   auto fuse = view().add<TimeLine>(10'000);
//   fuse->clock(delta);   // in every frame that counts

#include "engine/display/sprite.hpp"

namespace app {

/// All times are in ms.
class TimeLine : public engine::Group {
 public:
  /// Sent once, when the explosion is over.
  struct Exploded {};

  explicit TimeLine(double time);

  /// Lights the fuse before any time has passed.
  void start() { spark_->play(); }
  /// Lets time pass. Does nothing once the bomb has gone off.
  void clock(double delta);

 private:
  void explode();

  const double timeLimit_;
  double timePast_ = 0;
  std::shared_ptr<engine::Container> container_;
  std::shared_ptr<engine::Image> fuse_, bomb_;
  std::shared_ptr<engine::Sprite> spark_, explosion_;
};

}  // namespace app
