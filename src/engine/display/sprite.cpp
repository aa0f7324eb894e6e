/*
 * Cuts sheets into frames and plays sequences of them. `played_`, the time spent in the current
 * sequence, drives the animation: `play()` subscribes to the frame events, `step()` adds the
 * elapsed time and derives a frame from it, and `show()` invalidates what depends on that frame.
 * Positions in a sequence and frame numbers in a sheet both count from 1.
 */
#include "engine/display/sprite.hpp"

#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/run.hpp"

namespace engine {

std::vector<Sheet::Frame> Sheet::grid(double width, double height, int count, Size content) {
  std::vector<Frame> frames;
  // Only whole columns count: a content width of 100 with frames 30 wide gives 3. Frame index 4
  // then lies in the second row, at x = 30.
  const int columns = std::max(1, static_cast<int>(content.width / width));
  for (int i = 0; i < count; ++i) frames.push_back({i % columns * width, i / columns * height, width, height});
  return frames;
}

SheetRef loadSheet(const std::string& file, std::vector<Sheet::Frame> frames, Size content, Directory directory) {
  auto texture = run().textures->load(file, directory);
  if (!texture) return nullptr;
  // Frames are measured in units of `content`, so a texture of another resolution fits the same
  // frames if their content size is passed.
  if (content == Size{}) content = {texture->width(), texture->height()};
  return std::make_shared<Sheet>(Sheet{std::move(texture), content, std::move(frames)});
}

Sprite::Sprite(SheetRef sheet, int frame) : Sprite(std::move(sheet), std::vector<Sequence>{{"", {frame}}}) {}

Sprite::Sprite(SheetRef sheet, std::vector<Sequence> sequences)
    : sheet_(std::move(sheet)), sequences_(std::move(sequences)) {
  // Keeps `sequences_[sequence_]` valid, which the other methods index without a check.
  if (sequences_.empty()) sequences_.push_back({"", {1}});
}

void Sprite::play() {
  if (playing() || sequences_[sequence_].frames.empty()) return;
  const Sequence& sequence = sequences_[sequence_];
  // A sequence that has run out starts over; a paused one goes on from where it was.
  if (sequence.loopCount > 0 && played_ >= sequence.time * sequence.loopCount) setFrame(1);
  // Leaves the time spent paused out of the next step.
  last_ = run().now;
  playing_ = run().events.listen<FrameEvent>([this](FrameEvent& event) { step(event.time); });
}

void Sprite::pause() { playing_.cancel(); }

void Sprite::step(double now) {
  const Sequence& sequence = sequences_[sequence_];
  played_ += now - std::exchange(last_, now);
  const int count = static_cast<int>(sequence.frames.size());
  // A sequence without a duration counts as one pass, which avoids dividing by zero.
  const double passes = sequence.time > 0 ? played_ / sequence.time : 1;
  if (sequence.loopCount > 0 && passes >= sequence.loopCount) {
    // Stops before the listeners run, so that one of them can call `play()` again.
    pause();
    show(count);
    dispatch(SequenceEnded{});
  } else {
    // With 4 frames, a time of 800 and 1000 played, passes is 1.25; the fraction 0.25 times 4
    // gives 1, so frame 2 shows.
    show(static_cast<int>((passes - std::floor(passes)) * count) + 1);
  }
}

void Sprite::setSequence(const std::string& name) {
  const auto found = std::ranges::find(sequences_, name, &Sequence::name);
  if (found == sequences_.end()) return;
  pause();
  sequence_ = found - sequences_.begin();
  played_ = 0;
  // Matches no frame, so `show(1)` can't return early, even if frame 1 was showing.
  frame_ = 0;
  show(1);
  rearrange();  // the sheet may be another one
}

void Sprite::setFrame(int frame) {
  const Sequence& sequence = sequences_[sequence_];
  const int count = static_cast<int>(sequence.frames.size());
  if (frame < 1 || frame > count) return;
  // Moves the clock to the start of the frame, so playback continues from there, and forgets
  // completed loops. Frame 3 of 4 in a time of 800 gives 400.
  played_ = sequence.time * (frame - 1) / count;
  show(frame);
}

void Sprite::show(int frame) {
  if (frame_ == frame) return;
  // Has to look at the old frame, so it precedes the assignment.
  if (width() <= 0 || height() <= 0) rearrange();  // an empty frame is not in the draw list
  frame_ = frame;
  resized();
  repaint();
}

const Sheet* Sprite::sheet() const {
  const SheetRef& own = sequences_[sequence_].sheet;
  return own ? own.get() : sheet_.get();
}

const Sheet::Frame* Sprite::shown() const {
  const auto& frames = sequences_[sequence_].frames;
  const Sheet* from = sheet();
  if (!from || frame_ < 1 || frame_ > static_cast<int>(frames.size())) return nullptr;
  // Two lookups: with the sequence {5, 7}, position 2 means sheet frame 7, stored at index 6.
  const int number = frames[frame_ - 1];
  return number < 1 || number > static_cast<int>(from->frames.size()) ? nullptr : &from->frames[number - 1];
}

double Sprite::width() const { return shown() ? shown()->width : 0; }
double Sprite::height() const { return shown() ? shown()->height : 0; }

Patch Sprite::patch(const Matrix&) {
  // Also covers a missing sheet or frame, so the dereferences below need no check of their own.
  if (width() <= 0 || height() <= 0) return {};
  const Sheet::Frame& frame = *shown();
  const Size content = sheet()->contentSize;
  return {.texture = sheet()->texture.get(),
          .box = localBounds(),
          .u0 = static_cast<float>(frame.x / content.width),
          .v0 = static_cast<float>(frame.y / content.height),
          .u1 = static_cast<float>((frame.x + frame.width) / content.width),
          .v1 = static_cast<float>((frame.y + frame.height) / content.height)};
}

}  // namespace engine
