#pragma once
// A surface on which a finger paints. It follows one finger at a time and lays stamps of its brush along the way; what
// becomes of them is its subclass's business.
//
//   canvas->setBrush(brush);
//   canvas->listen<Draw>([](Draw& move) { sound.follow(move.dx, move.dy); });

#include <memory>
#include <span>

#include "app/lib/graphics/brushes/base_brush.hpp"
#include "app/lib/graphics/stroke.hpp"
#include "engine/touch/touch.hpp"

namespace app {

/// What a canvas tells of a stroke: its beginning, each move after the move's stamps, its end.
struct DrawBegan {};
struct Draw {
  double dx, dy;
};
struct DrawRelease {};

class BaseCanvas : public engine::Group {
 public:
  BaseCanvas(double width, double height);
  const char* kind() const override { return "canvas"; }
  /// Returns the size of the painted area, which is centred on the origin.
  engine::Size size() const { return size_; }

  /// Shared, and read at every stamp. Without a brush the canvas takes no touches.
  void setBrush(std::shared_ptr<BaseBrush> brush) { brush_ = std::move(brush); }
  const std::shared_ptr<BaseBrush>& brush() const { return brush_; }
  /// While it is off, touches go on to what lies below.
  void setDrawable(bool);
  /// What is painted stays. The finger's next move begins another stroke.
  void endStroke();

 protected:
  /// One stamp, at a point on the screen.
  virtual void drawMeshElement(engine::Point);
  /// Many, at points on the screen.
  virtual void drawMeshPoints(std::span<const engine::Point>);
  /// Stamps in the canvas's own coordinates, to be drawn now.
  virtual void paint(const std::shared_ptr<engine::Shape>& /*stamps*/) {}
  /// May a stroke begin at this point of the screen?
  virtual bool isInside(engine::Point) const { return true; }
  virtual void onDrawBegan() {}
  virtual void onDrawRelease() {}

 private:
  bool touch(engine::TouchEvent&);
  // The steps of a stroke, at points on the screen.
  void beginStroke(engine::Point);
  void continueStroke(engine::Point);
  /// A stroke without any stamp leaves one here.
  void finishStroke(engine::Point);

  const engine::Size size_;
  std::shared_ptr<BaseBrush> brush_;
  Stroke stroke_;
  engine::TouchId finger_ = 0;
  engine::Point last_;
  bool drawable_ = true, stroking_ = false, stamped_ = false;
};

}  // namespace app
