#pragma once
// One line of text, crisp at any size on the screen.

#include <string>

#include "engine/display/shapes.hpp"
#include "engine/graphics/fonts.hpp"

namespace engine {

/// What stays in place when the text changes: the middle, or an edge.
enum class Align { left, centre, right };

class Text : public Shape {
 public:
  /// `size`: of the font, in units.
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

 private:
  /// The letters as they fit the pixels that this matrix leads to.
  Patch patch(const Matrix& toPixels) override;
  void measure();

  std::string text_;
  Font font_;
  double fontSize_;
  Align align_ = Align::centre;
  Size size_;
  TextureRef label_;
  double labelSize_ = 0;  // of its font, in pixels
};

}  // namespace engine
