#pragma once
// A sheet over a level, on which a child paints a figure that then comes alive in the level. It shows the blank figure,
// a row of crayons and a tick:
//
//   hidden → show → painting → tick → Finished → hidden
//
// A figure is any skeleton, see art/doodles. Pieces whose names begin with "-" keep their own colours.

#include <map>
#include <vector>

#include "app/character/container_object.hpp"
#include "app/character/spine_animation.hpp"
#include "lib/context.hpp"

namespace app {

class DrawLayer : public engine::Group {
 public:
  /// Sent when the child taps the tick.
  struct Finished {};

  /// It is hidden at first. The context must outlive it.
  DrawLayer(lib::Context&, const std::string& skeletonName);
  const char* kind() const override { return "drawing"; }

  /// Fades it in. The painting of the last time is still there.
  void show(double milliseconds);
  void hide(double milliseconds);

  /// Returns the figure as it is painted now. It is in no group, and each call makes another one.
  std::shared_ptr<SpineAnimation> clonePainting() const;
  /// Returns the boxes of the painted pieces, in the coordinates of the figure.
  std::vector<engine::Bounds> bodyBoxes() const;

 private:
  using Pieces = std::map<std::string, std::shared_ptr<ContainerObject>>;
  void addFigure();
  void addCrayons();
  void addTick();
  void choose(size_t crayon);

  lib::Context& ctx_;
  const std::shared_ptr<const SkeletonFile> file_;
  const std::shared_ptr<BaseBrush> brush_ = std::make_shared<BaseBrush>();
  std::shared_ptr<SpineAnimation> figure_;
  Pieces pieces_;
  std::vector<std::shared_ptr<engine::Group>> crayons_;
};

}  // namespace app
