#pragma once
// Everything in the display tree that has pixels of its own. Shapes are centred on their origin.

#include <cstdint>
#include <optional>
#include <span>

#include "engine/display/object.hpp"

namespace engine {

/// What the renderer draws of a sprite or a text: a piece of a texture over a box in the object's own coordinates.
struct Patch {
  const Texture* texture = nullptr;  // nothing: there is nothing to draw
  Bounds box;
  float u0 = 0, v0 = 0, u1 = 1, v1 = 1;
};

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
  friend class DrawList;
  friend class Renderer;
  /// How the vertices come about: of a `patch` by asking for it whenever the object is drawn anew.
  enum class Outline : std::uint8_t { patch, box, circle, mesh };
  explicit Shape(Outline outline = Outline::patch) : outline_(outline) {}
  virtual Patch patch(const Matrix& toPixels);

 private:
  /// The texture coordinates that the fill's scale and offset give a fresh patch.
  void fillPatch(Patch&) const;

  const Outline outline_;
  bool filled_ = true;
  Blend blend_;
  Color color_, strokeColor_;
  double strokeWidth_ = 0;
  TextureRef paints_[2];
  Point fillScale_{1, 1}, fillOffset_;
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

 private:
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
  /// Without a size one pixel is one unit.
  explicit Image(TextureRef, std::optional<Size> size = {});
  const char* kind() const override { return "image"; }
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
  /// Change all at once, before anything else is asked: in own coordinates, where `offset()` is taken away already.
  std::span<Vertex> edit();

  double width() const override { return localBounds().width(); }
  double height() const override { return localBounds().height(); }
  Bounds localBounds() const override;

 private:
  friend class DrawList;
  /// The edges that belong to one triangle only.
  struct Rim {
    struct Edge {
      std::uint32_t a, b;    // places in `vertices`
      std::uint32_t inside;  // third vertex of the triangle
    };
    std::vector<Edge> edges;
    std::vector<std::uint32_t> vertices;
  };
  const Rim& rim() const;

  std::vector<Vertex> vertices_;
  std::vector<std::uint32_t> indices_;
  const bool cutsPicture_;  // its edge runs through the fill, not along the fill's own
  Point offset_;
  mutable Bounds box_;
  mutable bool boxed_ = false;
  mutable std::unique_ptr<Rim> rim_;
};

}  // namespace engine
