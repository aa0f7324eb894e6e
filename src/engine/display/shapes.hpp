#pragma once
// Everything in the display tree that has pixels of its own. Shapes are centred on their origin.

#include <cstdint>
#include <optional>
#include <span>

#include "engine/display/object.hpp"

namespace engine {

class Shape : public DisplayObject {
 public:
  /// On a picture the colour multiplies it. Parts above 1 count as 1.
  void setColor(Color);
  Color color() const { return color_; }
  /// Without a fill only the stroke shows.
  void setFilled(bool);
  void setStroke(double width, Color);

  /// One paint, or two under a composite effect. Each drops the effect, the fill's scale and its offset.
  void setFill(TextureRef);
  void setFill(TextureRef first, TextureRef second);
  const TextureRef& texture(int paint = 0) const { return paints_[paint]; }
  /// One copy of the picture spans `sx` by `sy` of the shape, tiled from its texture coordinate (0, 0).
  void setFillScale(double sx, double sy);
  /// In the picture's own units; a positive one moves the copies right and down.
  void setFillOffset(double x, double y);

  void setBlend(Blend);
  Blend blend() const { return blend_; }

  /// By its full name; an empty one takes the effect off. Its parameters start at their initial values, also when the
  /// same effect is set again. They belong to this shape and are not clamped.
  void setEffect(const std::string& name);
  const EffectDefinition* effect() const { return effect_; }
  void setEffectParameter(const std::string& name, double value);
  double effectParameter(const std::string& name) const;

 protected:
  friend class Renderer;
  Color color_, strokeColor_;
  double strokeWidth_ = 0;
  bool filled_ = true;
  TextureRef paints_[2];
  Point fillScale_{1, 1}, fillOffset_;
  Blend blend_;
  const EffectDefinition* effect_ = nullptr;
  std::array<float, 4> effectParameters_{};
};

class Rectangle : public Shape {
 public:
  Rectangle(double x, double y, double width, double height);
  const char* kind() const override { return "rectangle"; }
  double width() const override { return size_.width; }
  double height() const override { return size_.height; }
  void setSize(double width, double height) override;
  Bounds localBounds() const override { return Bounds::around({}, size_); }

 protected:
  Size size_;
};

class Circle : public Shape {
 public:
  Circle(double x, double y, double radius);
  const char* kind() const override { return "circle"; }
  double radius() const { return radius_; }
  void setRadius(double);
  double width() const override { return 2 * radius_; }
  double height() const override { return 2 * radius_; }
  Bounds localBounds() const override { return Bounds::around({}, {2 * radius_, 2 * radius_}); }

 private:
  double radius_;
};

/// A rectangle that begins with a picture in it.
class Image : public Rectangle {
 public:
  explicit Image(TextureRef, std::optional<Size> size = {});
  const char* kind() const override { return "image"; }
};

/// Pictures in one file. A frame's box is in units of `contentSize` and scales when the file has other pixels.
struct Sheet {
  struct Frame {
    double x = 0, y = 0, width = 0, height = 0;
  };
  TextureRef texture;
  Size contentSize;
  std::vector<Frame> frames;

  static std::vector<Frame> grid(double width, double height, int count, Size content);
};
using SheetRef = std::shared_ptr<const Sheet>;

/// A picture out of a sheet, or a play of several. Frames count from 1.
class Sprite : public Shape {
 public:
  struct Sequence {
    std::string name;
    std::vector<int> frames;
    double time = 1000;  // one pass, ms
    int loopCount = 0;   // 0: for ever
    SheetRef sheet;      // another one than the sprite's
  };
  /// One still frame.
  Sprite(SheetRef, int frame);
  Sprite(SheetRef, std::vector<Sequence>);
  const char* kind() const override { return "sprite"; }

  void play();
  void pause();
  bool playing() const;
  void setSequence(const std::string& name);
  const std::string& sequence() const;
  /// Counts within the sequence; beyond its end nothing happens.
  void setFrame(int);
  int frame() const;

  double width() const override;
  double height() const override;
  Bounds localBounds() const override { return Bounds::around({}, {width(), height()}); }

 private:
  friend class Renderer;
  SheetRef sheet_;
  std::vector<Sequence> sequences_;
  size_t sequence_ = 0;
  int frame_ = 0;
  double played_ = 0;
  bool playing_ = false;
};

enum class Font { app, system, systemBold };
enum class Align { left, centre, right };

/// One line of text.
class Text : public Shape {
 public:
  Text(std::string text, double x, double y, Font, double size);
  const char* kind() const override { return "text"; }
  const std::string& text() const { return text_; }
  void setText(std::string);
  double fontSize() const { return fontSize_; }
  void setFontSize(double);
  /// What stays in place when the text changes: the middle, or an edge.
  void setAlign(Align);
  double width() const override;
  double height() const override;
  Bounds localBounds() const override;

 private:
  friend class Renderer;
  std::string text_;
  Font font_;
  double fontSize_;
  Align align_ = Align::centre;
  Size size_;
};

/// Triangles. The origin is the centre of the vertices' box: `offset()` was taken away, so moved by it the mesh shows
/// every vertex where it was given.
class Mesh : public Shape {
 public:
  struct Vertex {
    float x = 0, y = 0, u = 0, v = 0;
  };
  /// Without texture coordinates a fill spans the vertices' box.
  Mesh(std::vector<Point> vertices, std::vector<std::uint32_t> indices, std::vector<Point> uvs = {});
  const char* kind() const override { return "mesh"; }

  Point offset() const { return offset_; }
  int vertexCount() const { return static_cast<int>(vertices_.size()); }
  /// In the coordinates of construction; origin and offset stay as they were.
  Point vertex(int index) const;
  void setVertex(int index, Point);
  Point uv(int index) const;
  void setUv(int index, Point);
  /// Change all at once: in own coordinates, where `offset()` is taken away already.
  std::span<Vertex> edit();

  double width() const override { return localBounds().width(); }
  double height() const override { return localBounds().height(); }
  Bounds localBounds() const override;

 private:
  friend class Renderer;
  std::vector<Vertex> vertices_;
  std::vector<std::uint32_t> indices_;
  Point offset_;
};

}  // namespace engine
