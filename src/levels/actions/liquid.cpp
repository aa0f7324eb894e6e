#include "levels/actions/liquid.hpp"

#include <algorithm>
#include <cmath>
#include <numeric>

#include "engine/run.hpp"
#include "lib/app.hpp"
#include "lib/core/random.hpp"
#include "lib/graphics/shader.hpp"
#include "lib/math/geometry.hpp"

namespace levels {
namespace liquid {

constexpr double smallestRadius = 12, largestRadius = 40;
constexpr double dotSize = 4.6;      // of a drop's radius: the dots of neighbours overlap
constexpr double pixelScale = 0.25;  // the canvas is blurred anyway
constexpr double depth = 10000;      // what has fallen so far below its block is lost

}  // namespace liquid

using engine::Point;

Liquid::Liquid(LevelActionContext& ctx, engine::DisplayObject& behind)
    : ground_(behind.parent()->ref<engine::Group>()),
      dot_(engine::run().textures->load("assets/images/scene/particle/liquid.png")) {
  const auto& screen = lib::app().screen;
  canvas_ = engine::run().textures->makeCanvas(screen.rw, screen.rh, liquid::pixelScale);
  drops_ = canvas_->list().add<engine::Group>();
  view_ = std::make_shared<engine::Rectangle>(0, 0, screen.rw, screen.rh);
  ground_->insertAbove(behind, view_);
  view_->setBoxless(true);
  view_->setFill(canvas_);
  view_->setEffect(lib::shader::filters::liquid);
  view_->setAlpha(0.85);
  frames_ = ctx.eachFrame([this](double) {
    for (Pool& pool : pools_) {
      dropWhatIsLost(pool);
      waitOffScreen(pool);
    }
    draw();
  });
}

Liquid::~Liquid() {
  view_->remove();
  drops_->remove();
}

int Liquid::count() const {
  return std::accumulate(pools_.begin(), pools_.end(), 0,
                         [](int sum, const Pool& pool) { return sum + int(pool.drops.size()); });
}

void Liquid::pour(const engine::Bounds& box) {
  const double area = box.width() * box.height();
  const double count = std::clamp(area / std::pow(2 * liquid::smallestRadius, 2), 1.0, double(mostDrops));
  const double radius = std::min(std::sqrt(area / count) / 2, liquid::largestRadius);
  makeRoom(int(count));
  Pool& pool = pools_.emplace_back(box.centre());
  const int columns = std::max(1, int(box.width() / (2 * radius)));
  const double bottom = box.centre().y + std::ceil(count / columns) * radius;
  for (int i = 0; i < int(count); ++i) {
    // Equal drops would pile up like oranges.
    const double unevenness = lib::randomReal() * 0.5 - 0.25;
    addDrop(pool, {box.xMin + (i % columns * 2 + 1 + unevenness) * radius, bottom - (i / columns * 2 + 1) * radius},
            radius * (1 + unevenness));
  }
}

void Liquid::makeRoom(int drops) {
  for (int tooMany = count() + drops - mostDrops; tooMany > 0; --tooMany) {
    std::erase_if(pools_, [](const Pool& pool) { return pool.drops.empty(); });
    auto& oldest = pools_.front().drops;
    oldest.front()->remove();
    oldest.erase(oldest.begin());
  }
}

void Liquid::addDrop(Pool& pool, Point place, double radius) {
  const double size = radius * liquid::dotSize;
  const auto& drop = pool.drops.emplace_back(drops_->add<engine::Image>(dot_, engine::Size{size, size}));
  drop->setPosition(place);
  const auto body = engine::run().physics->addBody(*drop, engine::BodyKind::dynamic,
                                                   {{.density = 1, .friction = 0, .bounce = 0, .radius = radius}});
  if (body) body->setGravityScale(0.5);
}

void Liquid::dropWhatIsLost(Pool& pool) const {
  std::erase_if(pool.drops, [&](const auto& drop) {
    if (drop->y() < pool.place.y + liquid::depth) return false;
    drop->remove();
    return true;
  });
}

void Liquid::waitOffScreen(Pool& pool) const {
  const auto& screen = lib::app().screen;
  const auto around = engine::Bounds::around(ground_->toContent(pool.place), {1.8 * screen.rw, 1.8 * screen.rh});
  const bool waits = !lib::checkBoxIntersection(around, screen.bounds());
  if (std::exchange(pool.waits, waits) == waits) return;
  for (const auto& drop : pool.drops)
    if (const auto body = engine::run().physics->body(*drop))
      body->setKind(waits ? engine::BodyKind::fixed : engine::BodyKind::dynamic);
}

/// Draws the part of the ground that is on the screen.
void Liquid::draw() {
  const Point centre = lib::app().screen.bounds().centre();
  const engine::Matrix& ground = ground_->toContentMatrix();
  drops_->setMatrix(engine::Matrix{.tx = -centre.x, .ty = -centre.y} * ground);
  view_->setMatrix(ground.inverse() * engine::Matrix{.tx = centre.x, .ty = centre.y});
  canvas_->renderAnew();
}

}  // namespace levels
