#include "engine/display/text.hpp"

#include <cmath>
#include <utility>

#include "engine/run.hpp"

namespace engine {
namespace {

/// Shifts a box so that its corner falls on a whole pixel, unless the transform rotates or mirrors it.
Bounds snappedToPixels(const Bounds& box, const Matrix& toPixels) {
  if (toPixels.b != 0 || toPixels.c != 0 || toPixels.a <= 0 || toPixels.d <= 0) return box;
  const Point corner = toPixels.apply({box.xMin, box.yMin});
  const double dx = (std::round(corner.x) - corner.x) / toPixels.a;
  const double dy = (std::round(corner.y) - corner.y) / toPixels.d;
  return {box.xMin + dx, box.yMin + dy, box.xMax + dx, box.yMax + dy};
}

}  // namespace

Text::Text(std::string text, double x, double y, Font font, double size)
    : text_(std::move(text)), font_(font), fontSize_(size) {
  setPosition(x, y);
  changed();
}

void Text::setText(std::string text) {
  if (text_ == text) return;
  text_ = std::move(text);
  changed();
}

void Text::setFontSize(double size) {
  if (fontSize_ == size) return;
  fontSize_ = size;
  changed();
}

void Text::setAlign(Align align) {
  align_ = align;
  resized();
  repaint();
}

void Text::changed() {
  size_ = run().fonts->measure(font_, fontSize_, text_);
  label_ = nullptr;
  resized();
  rearrange();
}

Bounds Text::localBounds() const {
  double middle = 0;
  if (align_ == Align::left) middle = size_.width / 2;
  if (align_ == Align::right) middle = -size_.width / 2;
  return Bounds::around({middle, 0}, size_);
}

Patch Text::patch(const Matrix& toPixels) {
  if (text_.empty()) return {};
  const double scale = std::sqrt(std::abs(toPixels.a * toPixels.d - toPixels.b * toPixels.c));
  updateLabel(pixelSizeAt(scale));
  if (!label_) return {};

  // A label of nearly the right size is drawn pixel for pixel, and any other is stretched.
  const double unit = std::abs(labelSize_ - fontSize_ * scale) < 0.1 ? 1 / scale : fontSize_ / labelSize_;
  const Bounds box = Bounds::around(localBounds().centre(), {label_->width() * unit, label_->height() * unit});
  return {.texture = label_.get(), .box = snappedToPixels(box, toPixels)};
}

/// Returns the font size in pixels to rasterise at, for a scale in pixels per local unit. A text that is shown at less
/// than half its size is rasterised at full size, because it is probably about to grow.
double Text::pixelSizeAt(double scale) const {
  const double fullSize = fontSize_ * run().screen.ratio;
  double size = std::round(fontSize_ * scale * 8) / 8;
  if (size < fullSize / 2) size = fullSize;
  return std::min({size, Fonts::largestLetters, Fonts::widestLabel * fontSize_ / std::max(size_.width, 1.0)});
}

/// Rasterises the text at a font size in pixels. While that size changes from frame to frame, the old label is kept and
/// stretched, up to twice its size.
void Text::updateLabel(double size) {
  if (std::exchange(askedSize_, size) != size) askedAt_ = run().now;
  const bool stillChanging = askedAt_ >= run().now;
  if (label_ && size != labelSize_ && size <= 2 * labelSize_ && stillChanging) {
    if (!stretched_.active()) stretched_ = run().events.listen<FrameEvent>([this](FrameEvent&) { repaint(); });
    return;
  }
  stretched_.cancel();
  if (label_ && size == labelSize_) return;
  label_ = run().fonts->label(font_, size, text_);
  labelSize_ = size;
  rearrange();
}

}  // namespace engine
