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

 protected:
  Patch patch(const Matrix& toPixels) override;
  void onRemove() override { stretched_.cancel(); }

 private:
  void changed();

  std::string text_;
  Font font_;
  double fontSize_;
  Align align_ = Align::centre;
  Size size_;
  TextureRef label_;
  double labelSize_ = 0, askedSize_ = 0;  // of the letters, in pixels
  double askedAt_ = 0;                    // since when that size is asked for
  ScopedSubscription stretched_;
};

}  // namespace engine
