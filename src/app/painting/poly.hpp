#pragma once
// The outline of a piece of paper, for hit tests. It moves, turns and scales with the display object that owns it.
//
//   polygon = Poly::createByImage("assets/spine/shape/face/3/images/main.png", this);
//   if (polygon->contains({event.x, event.y})) ...

#include <optional>
#include <span>
#include <string>
#include <vector>

#include "engine/display/object.hpp"
#include "lib/math/polygon.hpp"

namespace app {

class Poly {
 public:
  /// The corners are in the coordinates of the owner, which must outlive the outline. Without an owner they are in
  /// content coordinates.
  explicit Poly(std::span<const engine::Point> vertices, const engine::DisplayObject* owner = nullptr);
  /// Returns a rectangle that is centred on the owner's origin.
  static Poly createByWH(double width, double height, const engine::DisplayObject* owner);
  /// Traces the opaque areas of a picture that is centred on the owner's origin. There may be several, and they may
  /// have holes; a wholly clear picture gives its rectangle. `size` is the size at which the picture is shown, if not
  /// its own. Throws for a picture that is not among the assets.
  static Poly createByImage(const std::string& file, const engine::DisplayObject* owner,
                            std::optional<engine::Size> size = {});

  /// Returns the outline's largest polygon.
  const lib::Polygon& polygon() const { return edges_.front(); }
  const std::vector<engine::Point>& getPolygonVertices() const { return polygon().vertices(); }
  bool contains(engine::Point content) const;
  /// Whether the others cover more than nine tenths of its corners, when those are scaled about the owner's origin.
  bool containsByPolygons(std::span<const Poly* const> others, double scale = 1) const;

  /// Returns a copy that is easier to hit with a small finger: its holes are filled, and its thin parts are at least
  /// `distance` units wide.
  Poly createExtraTouchArea(double distance) const;

 private:
  engine::Point toContent(engine::Point) const;

  std::vector<lib::Polygon> edges_;   // a point is on the paper if it lies inside an odd number of these
  std::vector<lib::Polygon> extras_;  // or inside any of these
  const engine::DisplayObject* owner_;
};

}  // namespace app
