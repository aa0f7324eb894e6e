#include "levels/nodes/animation_node.hpp"

#include "levels/nodes/announce.hpp"

namespace levels {

QMAnimationNode::QMAnimationNode(const QMDictionary& info)
    : qmUniqueName(info.stringForKey("UniqueName")),
      qmSheetName(info.stringForKey("SheetName")),
      qmSheetImage(info.stringForKey("SheetImage")),
      qmRestoreOriginalFrame(info.boolForKey("RestoreOriginalFrame")),
      qmRepetitions(info.intForKey("Repetitions")),
      qmDelayPerUnit(info.floatForKey("DelayPerUnit")),
      qmLoop(info.boolForKey("Loop")),
      qmAnimAtStart(info.boolForKey("StartAtLaunch")) {
  for (const auto& frame : info.arrayForKey("Frames").dictionaries("ERROR: Frame info is nil."))
    frames_.push_back({frame.stringForKey("spriteframe"), frame.floatForKey("delayPerUnit"),
                       frame.dictForKey("notifications").value_or(QMDictionary()).tableWithKeysAndObjects()});
}

double QMAnimationNode::animationTime() const {
  double seconds = 0;
  for (const Frame& frame : frames_) seconds += frame.delay * qmDelayPerUnit;
  return seconds;
}

std::vector<int> QMAnimationNode::frameTable(const SheetOptions& sheet) const {
  std::vector<int> numbers;
  for (const Frame& frame : frames_)
    for (int i = 0; i < std::ssize(sheet.frames()); ++i)
      if (sheet.frames()[i].spriteName == frame.name) numbers.push_back(i + 1);
  return numbers;
}

void QMAnimationNode::play() {
  playing_ = engine::run().events.listen<engine::FrameEvent>([this](auto& frame) { step(frame.time / 1000); });
}

void QMAnimationNode::stopAnimation() {
  pause();
  currentFrame_ = 1;
  if (qmRestoreOriginalFrame) setCurrentFrame(1);
}

void QMAnimationNode::setCurrentFrame(int number) {
  if (number >= 1 && number <= numberOfFrames()) currentFrame_ = number;
  if (const auto sprite = engineSprite.lock()) sprite->setFrame(currentFrame_);
}

void QMAnimationNode::step(double seconds) {
  const auto self = shared_from_this();  // a listener may remove the sprite, which owns this node
  const auto sprite = engineSprite.lock();
  if (!sprite) return console("ERROR: animation node is not valid as it does not have an associated sprite");
  const auto last = std::exchange(lastEventTime_, seconds);
  if (!last || frames_.empty()) return;
  elapsedFrameTime_ += seconds - *last;
  if (elapsedFrameTime_ < frames_[currentFrame_ - 1].delay * qmDelayPerUnit) return;
  elapsedFrameTime_ = 0;
  const int next = isAtLastFrame() ? 1 : currentFrame_ + 1;
  if (isAtLastFrame() && !completePass(*sprite)) return;
  setCurrentFrame(next);
  announce(AnimationFrameChanged{*sprite, frames_[next - 1].notifications});
}

bool QMAnimationNode::completePass(engine::Sprite& sprite) {
  if (!announce(AnimationEnded{sprite})) return false;
  if (qmLoop || ++repetitionsPerformed_ < qmRepetitions) return true;
  stopAnimation();
  return false;
}

}  // namespace levels
