#pragma once
// One frame animation of a level sprite. Every frame has its own duration, and one frame of the app advances the
// animation by one frame at most.
//
//   sprite->listen<AnimationEnded>([](AnimationEnded& event) { event.object.remove(); });
//
// Both events go to the listeners of the run first, and then to those of the sprite.

#include <memory>
#include <string>
#include <vector>

#include "levels/documents/sheet_document.hpp"

namespace levels {

struct AnimationFrameChanged {
  engine::DisplayObject& object;
  const QMDictionary::Scalars& userInfo;  // what the document has attached to the frame that is now shown
};

/// A pass through all frames is complete.
struct AnimationEnded {
  engine::DisplayObject& object;
};

class QMAnimationNode : public std::enable_shared_from_this<QMAnimationNode> {
 public:
  /// Takes an animation of a sprite-sheet document. The node begins paused, on its first frame.
  explicit QMAnimationNode(const QMDictionary& info);

  std::string qmUniqueName, qmSheetName, qmSheetImage;
  bool qmRestoreOriginalFrame;  // show the first frame at the end, not the last
  int qmRepetitions;            // passes to play unless it loops
  double qmDelayPerUnit;        // seconds; a frame lasts this long times its own delay
  bool qmLoop, qmAnimAtStart;
  /// The sprite that shows the frames. Its current sequence must be this animation's.
  std::weak_ptr<engine::Sprite> engineSprite;

  /// Returns the duration of one pass in seconds.
  double animationTime() const;
  /// Returns the numbers of the animation's frames in their sheet. Frames that the sheet lacks are left out.
  std::vector<int> frameTable(const SheetOptions&) const;

  /// Starts or resumes the animation. Once it has played all its repetitions, each further start plays just one pass.
  void play();
  void pause() { playing_.cancel(); }
  bool paused() const { return !playing_.active(); }
  /// Pauses and goes back to the first frame, which is only shown with `qmRestoreOriginalFrame`.
  void stopAnimation();

  // Frames count from 1.
  int numberOfFrames() const { return int(frames_.size()); }
  int currentFrame() const { return currentFrame_; }
  bool isAtLastFrame() const { return currentFrame_ == numberOfFrames(); }
  /// Shows a frame. A number outside the animation shows the current frame again.
  void setCurrentFrame(int);
  void setNextFrame() { setCurrentFrame(currentFrame_ + 1); }
  void setPreviousFrame() { setCurrentFrame(currentFrame_ - 1); }
  void setNextFrameAndLoop() { setCurrentFrame(isAtLastFrame() ? 1 : currentFrame_ + 1); }
  void setPreviousFrameAndLoop() { setCurrentFrame(currentFrame_ == 1 ? numberOfFrames() : currentFrame_ - 1); }

 private:
  struct Frame {
    std::string name;
    double delay;
    QMDictionary::Scalars notifications;
  };
  void step(double seconds);
  /// Announces the end of a pass and returns whether another one follows.
  bool completePass(engine::Sprite&);

  std::vector<Frame> frames_;
  int currentFrame_ = 1, repetitionsPerformed_ = 0;
  double elapsedFrameTime_ = 0;          // seconds
  std::optional<double> lastEventTime_;  // seconds; it survives a pause, so resuming may advance a frame at once
  engine::ScopedSubscription playing_;
};

}  // namespace levels
