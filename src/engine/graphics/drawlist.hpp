#pragma once
// A tree of display objects as one flat array of vertices and the few draw calls over them. It is built once. After
// that objects tell it of their changes, and only the vertices that changed are written again.
//
// A picture with clear parts that looks large on the screen is drawn in two calls: its opaque core without blending,
// and the frame around it. Drivers that render in tiles, as those of tablets do, then skip all that lies beneath the
// core.

#include <cstdint>
#include <memory>
#include <span>
#include <utility>
#include <vector>

#include "engine/display/shapes.hpp"

namespace engine {

class DrawList {
 public:
  struct Vertex {
    float x, y, u, v;     // x and y in content units
    std::uint32_t color;  // premultiplied, red first
  };
  /// What one draw call shows.
  struct Batch {
    const Texture* paints[2] = {};
    const EffectDefinition* effect = nullptr;
    Blend blend;
    int clip = -1;
    bool opaque = true;    // can be drawn without blending
    bool mipmaps = false;  // shows pictures much smaller than they are
    std::uint32_t firstIndex = 0, indexCount = 0;
  };
  /// A container or a masked group.
  struct Clip {
    const Group* group;
    int outer;  // the index of the clip around this one, or -1
  };

  DrawList() = default;
  DrawList(const DrawList&) = delete;

  /// Brings the list up to date with a whole tree and stays bound to it. `toPixels` takes content units. Returns
  /// whether anything in the list has been written again. Clips and the pixels of textures are not in the list.
  bool follow(Group& stage, const Matrix& toPixels);
  /// Builds the list from some objects as they are now. Later changes to them are not followed.
  void lay(std::span<DisplayObject* const> objects, const Matrix& toPixels);

  const std::vector<Vertex>& vertices() const { return vertices_; }
  /// Returns the parameters of effects, four for each vertex, up to the last vertex that has any.
  const std::vector<std::array<float, 4>>& parameters() const { return parameters_; }
  const std::vector<std::uint32_t>& indices() const { return indices_; }
  const std::vector<Batch>& batches() const { return batches_; }
  const std::vector<Clip>& clips() const { return clips_; }

  // Objects tell the list of their changes through these three.
  /// The vertices of an item must be written again.
  void touch(int item) {
    if (item >= 0 && !std::exchange(items_[item].touched, true)) touched_.push_back(item);
  }
  /// The whole list must be built again.
  void rearrange() { rearranged_ = true; }
  /// The children of a group may have changed their order.
  void reorder(const Group& group) {
    if (reordered_.empty() || reordered_.back() != &group) reordered_.push_back(&group);
  }

 private:
  /// The fill or the stroke of a shape. Outlines are drawn as rings of vertices, one inside the other.
  struct Item {
    Shape* shape;
    const Texture* paint;
    std::uint32_t firstVertex, vertexCount;
    int batch;              // with a core, that of the core is the one before
    std::uint16_t corners;  // of a ring
    bool stroke, touched;
    bool soft;   // has a rim of one pixel that fades out
    bool cored;  // draws the core of its picture apart
  };

  void begin(const Matrix& toPixels);
  void add(DisplayObject&);
  void addItem(Shape&, bool stroke);
  void addRings(const Item&);
  void addMesh(const Item&);
  void addBatches(Item&, std::uint32_t firstIndex);
  void place(Item&);
  void placeBox(const Item&, const Matrix& view, std::uint32_t color);
  bool isWorthCore(const Shape&, const Texture* paint, const Matrix& view) const;
  void placeCore(const Item&, const Patch&);
  void placeRings(const Item&, const Matrix& view, std::uint32_t color);
  void placeMesh(const Item&, const Matrix& view, std::uint32_t color);
  void placeRim(const Item&);
  void noteDensity(const Item&, double pixels, double share);
  bool inOrder(const Group&) const;

  std::vector<Vertex> vertices_;
  std::vector<std::array<float, 4>> parameters_;
  std::vector<std::uint32_t> indices_;
  std::vector<Batch> batches_;
  std::vector<Clip> clips_;
  std::vector<Item> items_;
  std::vector<int> touched_;
  std::vector<const Group*> reordered_;
  std::vector<Point> outwards_;
  Matrix toPixels_;
  double pixelsPerUnit_ = 1;
  int clip_ = -1;
  bool following_ = false, rearranged_ = true;
};

}  // namespace engine
