#include "lib/graphics/magnet.hpp"

#include <array>

#include "engine/run.hpp"
#include "engine/scene/scenes.hpp"

namespace lib {
namespace {

enum class Pull { none, start, middle, end };
struct Pulls {
  Pull x, y;
};

Pulls pullsOf(Magnet magnet) {
  using enum Pull;
  static constexpr std::array<Pulls, 13> table{{{none, start},
                                                {none, end},
                                                {start, none},
                                                {end, none},
                                                {middle, middle},
                                                {start, start},
                                                {middle, start},
                                                {end, start},
                                                {start, middle},
                                                {end, middle},
                                                {start, end},
                                                {middle, end},
                                                {end, end}}};
  return table[static_cast<size_t>(magnet)];
}

/// Returns the area to align with, in the coordinates of the object's parent.
engine::Bounds magnetArea(engine::DisplayObject& object, const engine::Group* parent) {
  if (parent || isRelativeToParent(object)) {
    object.setBoxless(true);  // the group may hold the object itself
    const engine::Bounds box = (parent ? parent : object.parent())->localBounds();
    object.setBoxless(false);
    return engine::Bounds::around({}, {box.width(), box.height()});
  }
  const engine::Screen& screen = engine::run().screen;
  const engine::Point corner = screen.origin + engine::Point{screen.visible.width, screen.visible.height};
  engine::Bounds area;
  for (const engine::Point point : {screen.origin, corner})
    area.add(object.parent() ? object.parent()->toLocal(point) : point);
  return area;
}

/// Returns where an object's origin must lie along one axis. `low` and `high` are the edges of its box, relative to it.
double pulled(Pull pull, double now, double margin, double low, double high, double areaLow, double areaHigh) {
  switch (pull) {
    case Pull::start:
      return areaLow + margin - low;
    case Pull::middle:
      return (areaLow + areaHigh) / 2 + margin;
    case Pull::end:
      return areaHigh - margin - high;
    case Pull::none:
      break;
  }
  return now;
}

}  // namespace

void alignTo(Magnet magnet, engine::DisplayObject& object, engine::Point margin, const engine::Group* parent) {
  const engine::Bounds area = magnetArea(object, parent), own = object.localBounds();
  const auto [left, right] = std::minmax({own.xMin * object.xScale(), own.xMax * object.xScale()});
  const auto [top, bottom] = std::minmax({own.yMin * object.yScale(), own.yMax * object.yScale()});
  const Pulls pulls = pullsOf(magnet);
  object.setPosition(pulled(pulls.x, object.x(), margin.x, left, right, area.xMin, area.xMax),
                     pulled(pulls.y, object.y(), margin.y, top, bottom, area.yMin, area.yMax));
}

void snapToParent(engine::DisplayObject& object, SnapMargins margins, const engine::Group* parent) {
  const engine::Bounds area = magnetArea(object, parent);
  object.setSize(area.width() - margins.left - margins.right, area.height() - margins.top - margins.bottom);
  alignTo(Magnet::topLeft, object, {margins.left, margins.top}, parent);
}

bool isRelativeToParent(const engine::DisplayObject& object) {
  const engine::Scene* scene = engine::run().scenes->current();
  const engine::Group* parent = object.parent();
  return parent && parent != engine::run().stage.get() && !(scene && parent == &scene->view());
}

double getPercentX(double percent) { return engine::run().screen.visible.width * percent / 100; }
double getPercentY(double percent) { return engine::run().screen.visible.height * percent / 100; }

}  // namespace lib
