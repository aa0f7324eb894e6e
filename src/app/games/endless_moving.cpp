#include "app/games/endless_moving.hpp"

#include <algorithm>
#include <cmath>

#include "engine/run.hpp"
#include "lib/app.hpp"
#include "lib/graphics/images.hpp"

namespace app {

EndlessMoving::EndlessMoving(lib::Context& owner, const std::string& pngFileName, Options options)
    : speed(options.speed), dir(options.dir) {
  // While the strip moves, up to one picture is missing at one of its ends.
  int count = 3;
  for (int i = 0; i < count; ++i) {
    members_.push_back(lib::app().images->newImageRect(*this, pngFileName));
    unitW_ = members_.back()->width();
    count = std::max(count, int(std::ceil(lib::app().screen.rw / unitW_)) + 2);
  }
  for (int i = 0; i < count; ++i) members_[i]->setX((i - (count - 1) / 2.0) * unitW_);
  own(engine::run().events.listen<engine::FrameEvent>([this, &owner](const engine::FrameEvent& frame) {
    if (!pause && !owner.paused()) step(dir * speed * engine::Run::framesIn(frame.delta));
  }));
}

void EndlessMoving::step(double way) {
  for (const auto& member : members_) member->translate(way, 0);
  const double edge = unitW_ * members_.size() / 2;  // the strip reaches from -edge to edge
  while (way < 0 && members_.front()->x() - unitW_ / 2 < -edge) {
    members_.front()->setX(members_.back()->x() + unitW_);
    std::ranges::rotate(members_, members_.begin() + 1);
  }
  while (way > 0 && members_.back()->x() + unitW_ / 2 > edge) {
    members_.back()->setX(members_.front()->x() - unitW_);
    std::ranges::rotate(members_, members_.end() - 1);
  }
  if (onUpdate) onUpdate(way);
}

}  // namespace app
