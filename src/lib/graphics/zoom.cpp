#include "lib/graphics/zoom.hpp"

#include <algorithm>
#include <cmath>

namespace lib {

engine::Point getObjectScaleValue(engine::Size size, engine::Size box, Fit fit) {
  const double x = box.width / size.width, y = box.height / size.height;
  const auto usable = [](double factor) { return std::isfinite(factor) ? factor : 1; };  // for a size of 0
  const auto both = [&](double factor) { return engine::Point{usable(factor), usable(factor)}; };
  switch (fit) {
    case Fit::letterBox:
      return both(std::min(x, y));
    case Fit::zoomEven:
      return both(std::max(x, y));
    case Fit::zoomStretch:
      return {usable(x), usable(y)};
    case Fit::clamp:
      return both(std::min({1.0, x, y}));
    case Fit::clampToWidth:
      return both(std::min(1.0, x));
    case Fit::clampToHeight:
      return both(std::min(1.0, y));
  }
  return {1, 1};
}

engine::Point getObjectScaleValue(const engine::DisplayObject& object, engine::Size box, Fit fit) {
  return getObjectScaleValue({object.contentWidth(), object.contentHeight()}, box, fit);
}

void zoomObject(engine::DisplayObject& object, engine::Size box, Fit fit) {
  const engine::Point factors = getObjectScaleValue(object, box, fit);
  object.scale(factors.x, factors.y);
}

}  // namespace lib
