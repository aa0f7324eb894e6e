#pragma once
// The outline of a piece of paper, for hit tests. It moves, turns and scales with the display object that owns it.
//
//   polygon = Poly::createByImage("assets/spine/shape/face/3/images/main.png", this);
//   if (polygon->contains({event.x, event.y})) ...

#include <memory>
#include <optional>
#include <span>
#include <string>
#include <vector>

#include "engine/display/object.hpp"
#include "lib/math/polygon.hpp"

namespace engine {
class Mesh;
struct BodyElement;
}  // namespace engine

namespace app {

class Poly {
 public:
  /// The corners are in the coordinates of the owner, which must outlive the outline. Without an owner they are in
  /// content coordinates.
  explicit Poly(std::span<const engine::Point> vertices, const engine::DisplayObject* owner = nullptr);
  /// Returns a rectangle that is centred on the owner's origin.
  static Poly createByWH(double width, double height, const engine::DisplayObject* owner);
  /// Traces the opaque areas of a picture that is centred on the owner's origin. There may be several, and they may
  /// have holes. `size` is the size at which the picture is shown, if not its own. The outline stays within
  /// `coarseness` units of the edge. A wholly clear picture gives the outline of its path file, if there is one, and
  /// otherwise its rectangle. Throws for a picture that is not among the assets.
  static Poly createByImage(const std::string& file, const engine::DisplayObject* owner,
                            std::optional<engine::Size> size = {}, double coarseness = usualCoarseness);
  static constexpr double usualCoarseness = 3;  // more would miss a good share of something as thin as an eyebrow
  /// Does the same for the first frame of an animation, such as "assets/images/sprite/animations/smile.json", at
  /// `scale` times its size.
  static Poly createBySprite(const std::string& animationPath, const engine::DisplayObject* owner, double scale = 1,
                             double coarseness = usualCoarseness);
  /// Reads an outline that was drawn with curves. The file is JSON: a list whose first element is a list of places,
  /// each of them three points [x, y] around the owner's origin: the place, and the control points after and before it.
  /// Throws if it can't be read.
  static Poly createByPSD(const std::string& pathFile, const engine::DisplayObject* owner, double scale = 1);
  /// Reads several outlines from a text file such as "0,0;10,0;10,10|20,0;30,0;30,10". Throws if it can't be read.
  static std::vector<Poly> createOffset(const std::string& file, const engine::DisplayObject* owner, double scale = 1);

  // These return the corners alone, those of a picture from its largest area.
  static std::vector<engine::Point> genOutlineByImage(const std::string& file, double coarseness = usualCoarseness,
                                                      double scale = 1);
  static std::vector<engine::Point> genOutlineByPSD(const std::string& pathFile, double scale = 1);

  /// Returns the outline's largest polygon.
  const lib::Polygon& polygon() const { return edges_.front(); }
  const std::vector<engine::Point>& getPolygonVertices() const { return polygon().vertices(); }
  /// Returns the same corners with the first one again at the end: a closed line, which `createContourMesh` draws solid
  /// and `createDottedMesh` dashed.
  std::vector<engine::Point> contour() const;
  engine::Point getCenter() const { return polygon().centroid(); }
  engine::Bounds getBounds() const { return polygon().bbox(); }
  /// Moves it to another owner. The corners keep their numbers.
  void attachTo(const engine::DisplayObject* owner) { owner_ = owner; }

  bool contains(engine::Point content) const;
  /// Whether it contains all corners of another outline, when those are scaled about the other owner's origin.
  bool containsPolygon(const Poly& other, double scale = 1) const;
  /// Whether the others cover more than nine tenths of its corners, when those are scaled about the owner's origin.
  bool containsByPolygons(std::span<const Poly* const> others, double scale = 1) const;

  /// Where a line meets the edge between two corners, which are indices into `getPolygonVertices()`.
  struct Crossing {
    engine::Point at;  // in the owner's coordinates
    size_t from, to;
  };
  /// Returns the first edge that the segment between two content points meets, or nothing.
  std::optional<Crossing> findIntersection(engine::Point a, engine::Point b) const;

  /// Returns triangles for a body of `frame`, each with the given material.
  std::vector<engine::BodyElement> toTriangles(const engine::DisplayObject& frame,
                                               const engine::BodyElement& material) const;

  /// Returns the area as a mesh that is placed in the owner. A texture on it spans the visible screen. Returns null if
  /// it can't be cut into triangles.
  std::shared_ptr<engine::Mesh> convertToMesh() const;

  // Red marks on top of the stage, for debugging: the corners one after the other, or the area. They go by themselves.
  void debugDraw() const;
  void debugDrawMesh() const;

  /// Returns a copy that is easier to hit with a small finger: its holes are filled, and its thin parts are at least
  /// `distance` units wide.
  Poly createExtraTouchArea(double distance) const;

 private:
  /// Returns the outline of what lies on a picture, or the picture's rectangle if there is nothing.
  static Poly ofPicture(std::vector<lib::Polygon> edges, engine::Size picture, const engine::DisplayObject* owner);
  engine::Point toContent(engine::Point) const;
  engine::Point toOwner(engine::Point content) const;

  std::vector<lib::Polygon> edges_;   // a point is on the paper if it lies inside an odd number of these
  std::vector<lib::Polygon> extras_;  // or inside any of these
  const engine::DisplayObject* owner_;
};

}  // namespace app
