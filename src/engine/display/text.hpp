#pragma once
// One line of text. It is rasterised at the size that it has on the screen, so it stays crisp at any scale.

#include <string>

#include "engine/display/shapes.hpp"
#include "engine/graphics/fonts.hpp"

namespace engine {

/// Which part of a text lies on its origin: the left edge, the centre or the right edge.
enum class Align { left, centre, right };

class Text : public Shape {
 public:
  /// The text is centred on (x, y) in the parent's coordinates. `size` is the font size in units.
  Text(std::string text, double x, double y, Font, double size);
  const char* kind() const override { return "text"; }
  const std::string& text() const { return text_; }
  void setText(std::string);
  double fontSize() const { return fontSize_; }
  void setFontSize(double);
  void setAlign(Align);
  double width() const override { return size_.width; }
  double height() const override { return size_.height; }
  Bounds localBounds() const override;

 protected:
  Patch patch(const Matrix& toPixels) override;
  void onRemove() override { stretched_.cancel(); }

 private:
  void changed();
  double pixelSizeAt(double scale) const;
  void updateLabel(double size);

  std::string text_;
  Font font_;
  double fontSize_;
  Align align_ = Align::centre;
  Size size_;
  TextureRef label_;              // the rasterised text; null until it is drawn
  double labelSize_ = 0;          // the font size of the label, in pixels
  double askedSize_ = 0;          // the font size that the last drawing needed, in pixels
  double askedAt_ = 0;            // the frame clock when that size last changed
  ScopedSubscription stretched_;  // repaints every frame while the label has the wrong size
};

}  // namespace engine
