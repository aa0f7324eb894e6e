#include "engine/display/text.hpp"

#include <cmath>
#include <utility>

#include "engine/run.hpp"

namespace engine {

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
  const double middle = align_ == Align::left ? size_.width / 2 : align_ == Align::right ? -size_.width / 2 : 0;
  return Bounds::around({middle, 0}, size_);
}

/// The letters fit the pixels on the screen one to one. While the text grows or shrinks they are stretched, and drawn
/// afresh as soon as it rests; the letters of a text that is about to grow from nothing are those of its full size.
Patch Text::patch(const Matrix& toPixels) {
  if (text_.empty()) return {};
  const double fullSize = fontSize_ * run().screen.ratio;
  const double scale = std::sqrt(std::abs(toPixels.a * toPixels.d - toPixels.b * toPixels.c));
  double size = std::round(fontSize_ * scale * 8) / 8;
  if (size < fullSize / 2) size = fullSize;
  size = std::min({size, Fonts::largestLetters, Fonts::widestLabel * fontSize_ / std::max(size_.width, 1.0)});
  if (size != askedSize_) askedSize_ = size, askedAt_ = run().now;
  if (!label_ || size > 2 * labelSize_ || size == labelSize_ || askedAt_ < run().now) {
    if (!label_ || size != labelSize_) {
      label_ = run().fonts->label(font_, size, text_);
      rearrange();
    }
    labelSize_ = size;
    stretched_.cancel();
  } else if (!stretched_.active()) {
    stretched_ = run().events.listen<FrameEvent>([this](FrameEvent&) { repaint(); });
  }
  if (!label_) return {};

  const double unit = std::abs(labelSize_ - fontSize_ * scale) < 0.1 ? 1 / scale : fontSize_ / labelSize_;
  Bounds box = Bounds::around(localBounds().centre(), {label_->width() * unit, label_->height() * unit});
  if (toPixels.b == 0 && toPixels.c == 0 && toPixels.a > 0 && toPixels.d > 0) {  // upright: on whole pixels
    const Point corner = toPixels.apply({box.xMin, box.yMin});
    const double dx = (std::round(corner.x) - corner.x) / toPixels.a,
                 dy = (std::round(corner.y) - corner.y) / toPixels.d;
    box = {box.xMin + dx, box.yMin + dy, box.xMax + dx, box.yMax + dy};
  }
  return {.texture = label_.get(), .box = box};
}

}  // namespace engine
