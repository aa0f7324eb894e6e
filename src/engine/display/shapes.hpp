#pragma once
// The display objects that draw something themselves. A shape is centred on its origin, and white until it is given a
// colour or a picture. `Sprite` and `Text` are shapes too.

#include <cstdint>
#include <optional>
#include <span>

#include "engine/display/object.hpp"

namespace engine {

/// A rectangle of a texture, drawn over a box in local coordinates. Sprites and texts are drawn this way.
struct Patch {
  const Texture* texture = nullptr;  // null if there is nothing to draw
  Bounds box;
  float u0 = 0, v0 = 0, u1 = 1, v1 = 1;  // texture coordinates of the top left and bottom right corners
};

class Shape : public DisplayObject {
 public:
  /// Sets the fill colour, which tints a picture by multiplying it. The channels are clamped to 0 to 1.
  void setColor(Color);
  Color color() const { return color_; }
  /// A shape that is not filled shows only its stroke.
  void setFilled(bool);
  /// Draws a line centred on the edge, of a width in local units; 0 removes it. A mesh has no stroke.
  void setStroke(double width, Color);

  /// Fills the shape with a texture, or with two for a composite effect. Null leaves the plain colour. Both reset the
  /// effect, the fill scale and the fill offset.
  void setFill(TextureRef);
  void setFill(TextureRef first, TextureRef second);
  /// Returns the first (0) or the second (1) texture, which may be null.
  const TextureRef& texture(int paint = 0) const { return paints_[paint]; }
  /// Scales the texture from the top left corner, so that one copy of it spans these fractions of the shape's width and
  /// height.
  void setFillScale(double sx, double sy);
  /// Shifts the texture right and down, by so many of its own pixels.
  void setFillOffset(double x, double y);

  void setBlend(Blend);
  Blend blend() const { return blend_; }

  /// Sets a shader effect by its full name, such as "filter.custom.hole". An empty or unknown name removes the effect.
  /// The parameters are reset to their initial values, also when the same effect is set again.
  void setEffect(const std::string& name);
  const EffectDefinition* effect() const { return effect_; }
  /// The parameters belong to this shape alone and are not clamped. An unknown one is ignored, and reads as 0.
  void setEffectParameter(const std::string& name, double value);
  double effectParameter(const std::string& name) const;

 protected:
  friend class DrawList;
  friend class Renderer;
  /// Tells the draw list how to make the vertices. With `patch`, it calls `patch()` whenever it rewrites them.
  enum class Outline : std::uint8_t { patch, box, circle, mesh };
  explicit Shape(Outline outline = Outline::patch) : outline_(outline) {}
  /// Returns what to draw. `toPixels` transforms local coordinates into pixels of the target.
  virtual Patch patch(const Matrix& toPixels);

 private:
  /// Applies the fill scale and offset to a patch that has the default texture coordinates. The shape must have a
  /// texture.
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
  double width() const override { return 2 * radius_; }
  double height() const override { return 2 * radius_; }
  Bounds localBounds() const override { return Bounds::around({}, {2 * radius_, 2 * radius_}); }

 private:
  double radius_;
};

/// A rectangle filled with a texture.
class Image : public Rectangle {
 public:
  /// Without a size, one pixel of the texture is one unit.
  explicit Image(TextureRef, std::optional<Size> size = {});
  const char* kind() const override { return "image"; }
};

/// A shape made of triangles. The constructor centres the vertices' bounding box on the origin, by subtracting
/// `offset()` from them. So a mesh that is positioned at its offset shows every vertex where it was given.
class Mesh : public Shape {
 public:
  struct Vertex {
    float x = 0, y = 0, u = 0, v = 0;
  };
  /// Takes three indices for each triangle, and texture coordinates from 0 to 1 for each vertex. Without those, the
  /// texture spans the vertices' bounding box. Throws if the lists don't fit together.
  Mesh(std::vector<Point> vertices, std::vector<std::uint32_t> indices, std::vector<Point> uvs = {});
  const char* kind() const override { return "mesh"; }

  Point offset() const { return offset_; }
  int vertexCount() const { return static_cast<int>(vertices_.size()); }
  /// These use the coordinates that the constructor was given. Moving a vertex changes neither origin nor offset.
  Point vertex(int index) const;
  void setVertex(int index, Point);
  Point uv(int index) const;
  void setUv(int index, Point);
  /// Returns all vertices for writing, in local coordinates. Finish writing before anything else uses the mesh.
  std::span<Vertex> edit();

  double width() const override { return localBounds().width(); }
  double height() const override { return localBounds().height(); }
  Bounds localBounds() const override;

 private:
  friend class DrawList;
  /// The outer edges, which belong to one triangle only. The draw list antialiases them.
  struct Rim {
    struct Edge {
      std::uint32_t a, b;    // indices into `Rim::vertices`
      std::uint32_t inside;  // the mesh's index of the triangle's third vertex
    };
    std::vector<Edge> edges;
    std::vector<std::uint32_t> vertices;  // the mesh's indices of the vertices on the rim
  };
  const Rim& rim() const;

  std::vector<Vertex> vertices_;
  std::vector<std::uint32_t> indices_;
  const bool cutsPicture_;  // without texture coordinates, the edge cuts through the picture and must be antialiased
  Point offset_;
  mutable Bounds box_;  // cached; valid while `boxed_` is set
  mutable bool boxed_ = false;
  mutable std::unique_ptr<Rim> rim_;
};

}  // namespace engine
