#include "app/screens/editor/cut/slit.hpp"

#include <algorithm>
#include <iterator>
#include <vector>

#include "app/painting/canvas_utility.hpp"
#include "engine/run.hpp"
#include "lib/app.hpp"

namespace app {
namespace slit {

constexpr double edgeWidth = 12, wipeWidth = 20;  // in addition to that of the gap
// Many stamps overlap. They are translucent so that their soft rims do not add up to a jagged one.
constexpr engine::Color gapColor{0.83f, 0.93f, 0.89f, 0.55f}, edgeColor{0.22f, 0.25f, 0.27f, 0.25f};
constexpr engine::Point edgeOffset{-1.5, -1.5};  // the light comes from the top left
constexpr engine::Blend behind{engine::Factor::oneMinusDstAlpha, engine::Factor::one};

}  // namespace slit

Slit::Slit(const engine::Bounds& box, const BaseBrush& brush) : brush_(brush), gapWidth_(brush.size()) {
  texture_ = engine::run().textures->makeCanvas(box.width(), box.height(), lib::app().screen.ratio);
  view_ = add<engine::Image>(texture_);
  view_->setPosition(box.centre());
  view_->setVisible(false);
}

void Slit::draw(std::span<const engine::Point> points) {
  view_->setVisible(true);
  stamp(points, gapWidth_, slit::gapColor, engine::Blend::normal);
  stamp(points, gapWidth_ + slit::edgeWidth, slit::edgeColor, slit::behind, slit::edgeOffset);
}

void Slit::wipe(std::span<const engine::Point> points, std::span<const engine::Point> kept) {
  if (points.empty()) return;
  const double width = gapWidth_ + slit::wipeWidth;
  stamp(points, width, {}, engine::Blend::erase);

  engine::Bounds damaged;
  for (const engine::Point point : points) damaged.add(engine::Bounds::around(point, {2 * width, 2 * width}));
  std::vector<engine::Point> near;
  std::ranges::copy_if(kept, std::back_inserter(near), [&](engine::Point point) { return damaged.contains(point); });
  draw(near);
}

void Slit::wipeAll() {
  texture_->renderAnew();
  view_->setVisible(false);
}

void Slit::stamp(std::span<const engine::Point> points, double size, engine::Color color, engine::Blend blend,
                 engine::Point offset) {
  brush_.setSize(size);
  brush_.color = color;
  const engine::Point shift = offset - view_->position();
  const auto stamps = createMeshFromPoints(points, brush_, {.tx = shift.x, .ty = shift.y});
  if (!stamps) return;
  stamps->setBlend(blend);
  texture_->draw(stamps);
}

}  // namespace app
