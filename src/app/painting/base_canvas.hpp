#pragma once
// A surface on which a finger paints. It follows one finger at a time, not a hand that only rests on it, and lays
// stamps of its brush along the way. A subclass decides where the stamps are drawn.
//
//   canvas->setBrush(brush);
//   canvas->listen<Draw>([](Draw& move) { sound.follow(move.dx, move.dy); });

#include <memory>
#include <span>

#include "app/painting/band.hpp"
#include "app/painting/base_brush.hpp"
#include "app/painting/drawing_finger.hpp"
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
  /// Drops a stroke that is under way, without a `DrawRelease`. The finger's next move begins another one.
  void clearData();
  /// Drops what a hand has painted that only rests here, and keeps it from leaving a dot when it lifts. Call it when a
  /// finger has painted on another canvas.
  void dropHand();

  /// Whether anything has been painted or loaded.
  bool isDirty() const { return dirty_; }
  void setDirty(bool dirty) { dirty_ = dirty; }

  // These paint without a finger, along points in content coordinates. They return the mesh that was painted, or null
  // if there was nothing to paint.

  /// Lays a stamp at each point.
  std::shared_ptr<engine::Mesh> drawMeshPointsDirectly(std::span<const engine::Point>, const BaseBrush&);
  /// Lays stamps at even steps of a smooth curve, as a finger would that moves through these points.
  std::shared_ptr<engine::Mesh> drawPointsDirectly(std::span<const engine::Point>, const BaseBrush&);
  /// Draws a line without stamps. Further calls continue it until the stroke ends.
  std::shared_ptr<engine::Mesh> drawMeshLines(std::span<const engine::Point>);

  // Red marks in the paint, for debugging. The arrow points along the finger's last move.
  void drawDebugDot(engine::Point content);
  void drawArrow(engine::Point content);

 protected:
  // The hooks take points in content coordinates.

  /// Lays the stamps of a move to this point.
  virtual void drawPoints(engine::Point to);
  /// Lays a stamp at each of these points.
  virtual void drawMeshPoints(std::span<const engine::Point>);
  /// Lays the only stamp of a stroke that was too short for others.
  virtual void drawMeshElement(engine::Point);
  /// Draws a mesh of stamps, which is in the canvas's own coordinates.
  virtual void paint(const std::shared_ptr<engine::Shape>& /*stamps*/) {}
  /// Whether a stroke may begin at this point.
  virtual bool isInside(engine::Point) const { return true; }
  virtual void onDrawBegan(engine::Point) {}
  /// Called for each point of a stroke before its stamp is laid.
  virtual void onDraw(engine::Point) {}
  virtual void onDrawRelease(engine::Point) {}
  /// Takes away what the stroke under way has painted, if there is one.
  virtual void onDrawDropped() {}

  bool isStroking() const { return finger_.id() != 0; }

 private:
  bool touch(engine::TouchEvent&);
  // These take the finger's position in content coordinates.
  void beginStroke(engine::Point);
  void continueStroke(engine::Point);
  /// A stroke that has laid no stamp yet, such as a tap, leaves one at this point.
  void finishStroke(engine::Point);
  void releaseStroke();
  void dropStroke();
  void drawMark(const std::shared_ptr<engine::Shape>& inContent);

  const engine::Size size_;
  std::shared_ptr<BaseBrush> brush_;
  Stroke stroke_;
  Band band_;
  DrawingFinger finger_;
  engine::Point last_, way_;  // the finger's last place, and its way there from the one before
  bool drawable_ = true, stamped_ = false, dirty_ = false;
};

}  // namespace app
