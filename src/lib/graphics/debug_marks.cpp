#include "lib/graphics/debug_marks.hpp"

#include "engine/display/shapes.hpp"
#include "engine/run.hpp"
#include "engine/time/timers.hpp"

namespace lib {
namespace {

constexpr engine::Color markColor{1, 0, 0};

void showMarkAWhile(const std::shared_ptr<engine::Shape>& mark) {
  engine::run().stage->insert(mark);
  engine::run().timers->start(1500, [mark](auto&) { mark->remove(); });
}

}  // namespace

void rangeDisplay(const engine::Bounds& box) {
  const auto frame = std::make_shared<engine::Rectangle>(box.centre().x, box.centre().y, box.width(), box.height());
  frame->setFilled(false);
  frame->setStroke(10, markColor);
  showMarkAWhile(frame);
}

void centerDisplay(const engine::DisplayObject& object) {
  const engine::Point origin = object.toContent({});
  const auto dot = std::make_shared<engine::Circle>(origin.x, origin.y, 10);
  dot->setColor(markColor);
  showMarkAWhile(dot);
}

}  // namespace lib
