#pragma once
// The outline of a piece of paper, asked by points on the screen.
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
  /// Corners in the coordinates of the owner, which must outlive the outline; without one, points on the screen.
  explicit Poly(std::span<const engine::Point> vertices, const engine::DisplayObject* owner = nullptr);
  /// About the owner's origin.
  static Poly createByWH(double width, double height, const engine::DisplayObject* owner);
  /// Follows the opaque part of a picture, whose middle is the owner's origin, or its edge when there is none: both
  /// wings of a pair, and not what shows through a hole. Throws for a picture that is not among the assets.
  /// `size`: at which it is shown, if not at its own.
  static Poly createByImage(const std::string& file, const engine::DisplayObject* owner,
                            std::optional<engine::Size> size = {});

  /// The largest, where there are several.
  const lib::Polygon& polygon() const { return edges_.front(); }
  const std::vector<engine::Point>& getPolygonVertices() const { return polygon().vertices(); }
  bool contains(engine::Point content) const;
  /// Do others cover more than nine tenths of the corners, drawn in to `scale` about the owner's origin?
  bool containsByPolygons(std::span<const Poly* const> others, double scale = 1) const;

  /// The same outline with its holes, and whatever lies within `distance` across its thin parts: for small fingers.
  Poly createExtraTouchArea(double distance) const;

 private:
  engine::Point toContent(engine::Point) const;

  std::vector<lib::Polygon> edges_;  // paper lies inside an odd number of them
  std::vector<lib::Polygon> extras_;
  const engine::DisplayObject* owner_;
};

}  // namespace app
