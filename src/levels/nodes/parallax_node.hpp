#pragma once
// Moves a set of sprites, each at its own rate. A continuous node scrolls them without end and brings those that leave
// the content area back on its far side; any other node moves them by a share of its own movement.

#include "levels/nodes/node.hpp"

namespace levels {

class QMParallaxNode;

/// The run's listeners get this event when a sprite has been brought back.
struct ParallaxSpriteMovedBack {
  QMParallaxNode& object;
  engine::DisplayObject& movedSprite;
};

class QMParallaxNode : public std::enable_shared_from_this<QMParallaxNode> {
 public:
  /// Takes the sprites that the dictionary names from a layer; names that match none are skipped.
  QMParallaxNode(const QMDictionary& info, const engine::Group& layer);

  const std::string qmUniqueName;

  /// `ratio` holds the sprite's rates along x and y.
  void addChild(engine::DisplayObject& sprite, engine::Point ratio);
  void removeChild(const engine::DisplayObject& sprite);
  Objects spritesInNode() const;

  /// Sets the speed of a continuous node in units a second; a negative one counts as 0. Any other node ignores it.
  void setSpeed(double);
  /// Moves the node, and in the next frame each sprite by its share of the move. A continuous node ignores it.
  void setPosition(engine::Point);
  /// Moves one sprite: back by the offset if the node is continuous, else to the position.
  void setPositionOnPointNode(engine::Point position, engine::DisplayObject& sprite, engine::Point offset) const;
  void setPaused(bool paused) { paused_ = paused; }
  bool isPaused() const { return paused_; }

 private:
  /// The way in which a continuous node moves its sprites, as documents number it.
  enum Direction { right, left, down, up };
  struct Child {
    std::weak_ptr<engine::DisplayObject> sprite;
    engine::Point ratio;
  };
  void step(double milliseconds);
  /// Moves a sprite that has left the content area to its far side, and returns whether it did.
  bool bringBack(engine::DisplayObject& sprite) const;

  const bool isContinuous_;
  const int direction_;
  double speed_;
  std::vector<Child> children_;
  /// How far the sprites were spread at first, in widths and heights of the content area. They come back that far out.
  engine::Bounds screens_{0, 0, 1, 0};
  engine::Point position_, lastPosition_;
  std::optional<double> time_;  // of the last frame, in ms
  bool paused_ = false;
  engine::ScopedSubscription frames_;
};

}  // namespace levels
