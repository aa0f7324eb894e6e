#pragma once
// A drawn eye. Its white is the attachment "eye"; whatever has "eyeball" in its name shows only on the white, and the
// bone "eyeball" looks about. It takes no paint.

#include "app/character/spine_anime_combine.hpp"
#include "engine/skeleton/frames.hpp"

namespace app {

class SpineColorEye : public SpineAnimeCombine {
 public:
  explicit SpineColorEye(const std::string& spineName, PartOptions = {});

  /// Sets where it looks: the vector from between the eyes to the target, in content units. With nothing it looks
  /// ahead.
  void setGaze(std::optional<engine::Point> way) { gaze_ = way; }
  /// Blinks once, unless an emotion is playing.
  void blink();
  /// Hides the shadow while the eye blinks, and otherwise shows it.
  void dealWithShadow();
  /// Adds an animation made of keys of the eye's own ones. Its eyeball stays within the eye.
  void generateAnimation(const std::string& name, const std::vector<engine::skeleton::Frame>&);

  bool shapeContains(engine::Point content) const override { return touchProxy_->contentBounds().contains(content); }
  bool polygonContains(engine::Point) const override { return false; }
  engine::Bounds storedBounds() override;
  /// Returns the inner part of its box on the screen, without three tenths on each side.
  engine::Bounds getBounds() const;

 protected:
  std::shared_ptr<engine::DisplayObject> createImage(const engine::skeleton::Slot&) override;

 private:
  void moveEyeball(double seconds);

  std::shared_ptr<engine::Shape> white_, touchProxy_;
  engine::skeleton::Bone *eyeball_, *eyewhite_;
  engine::Size sizeAtRest_;
  std::optional<engine::Point> gaze_;
};

}  // namespace app
