#pragma once
// A surface on which a finger paints. It follows one finger at a time and lays stamps of its brush along the way. A
// subclass decides where the stamps are drawn.
//
//   canvas->setBrush(brush);
//   canvas->listen<Draw>([](Draw& move) { sound.follow(move.dx, move.dy); });

#include <memory>
#include <span>

#include "app/painting/base_brush.hpp"
#include "app/painting/stroke.hpp"
#include "engine/touch/touch.hpp"

namespace app {

/// The events of a stroke: its beginning, every move, and its end. `Draw` comes after the stamps of its move, and holds
/// the finger's way in content units.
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

  /// The brush is shared, and read anew for every stamp. Without a brush the canvas takes no touches.
  void setBrush(std::shared_ptr<BaseBrush> brush) { brush_ = std::move(brush); }
  const std::shared_ptr<BaseBrush>& brush() const { return brush_; }
  /// While it is off, touches go on to what lies below.
  void setDrawable(bool);
  /// Ends a stroke that is under way. What it has painted stays, and the finger's next move begins another one.
  void endStroke();

 protected:
  /// Lays one stamp at a point in content coordinates.
  virtual void drawMeshElement(engine::Point);
  /// Lays a stamp at each of these points.
  virtual void drawMeshPoints(std::span<const engine::Point>);
  /// Draws a mesh of stamps, which is in the canvas's own coordinates.
  virtual void paint(const std::shared_ptr<engine::Shape>& /*stamps*/) {}
  /// Whether a stroke may begin at this point in content coordinates.
  virtual bool isInside(engine::Point) const { return true; }
  virtual void onDrawBegan() {}
  virtual void onDrawRelease() {}

 private:
  bool touch(engine::TouchEvent&);
  // These take the finger's position in content coordinates.
  void beginStroke(engine::Point);
  void continueStroke(engine::Point);
  /// A stroke that has laid no stamp yet, such as a tap, leaves one at this point.
  void finishStroke(engine::Point);

  const engine::Size size_;
  std::shared_ptr<BaseBrush> brush_;
  Stroke stroke_;
  engine::TouchId finger_ = 0;
  engine::Point last_;
  bool drawable_ = true, stroking_ = false, stamped_ = false;
};

}  // namespace app
