#include "lib/graphics/debug_marks.hpp"

#include "engine/display/text.hpp"
#include "engine/run.hpp"
#include "engine/time/timers.hpp"
#include "lib/app.hpp"

namespace lib {
namespace {

constexpr engine::Color markColor{1, 0, 0};

void showMarkAWhile(const std::shared_ptr<engine::Shape>& mark, double time = 1500) {
  engine::run().stage->insert(mark);
  engine::run().timers->start(time, [mark](auto&) { mark->remove(); });
}

void showDot(engine::Point at) {
  const auto dot = std::make_shared<engine::Circle>(at.x, at.y, 10);
  dot->setColor(markColor);
  showMarkAWhile(dot);
}

}  // namespace

void rangeDisplay(const engine::Bounds& box) {
  const auto frame = std::make_shared<engine::Rectangle>(box.centre().x, box.centre().y, box.width(), box.height());
  frame->setFilled(false);
  frame->setStroke(10, markColor);
  showMarkAWhile(frame);
}

void centerDisplay(const engine::DisplayObject& object) { showDot(object.toContent({})); }

void pointsDisplay(std::span<const engine::Point> points) {
  for (double delay = 0; const engine::Point point : points)
    engine::run().timers->start(delay += 50, [point](auto&) { showDot(point); });
}

void shapeDisplay(const std::shared_ptr<engine::Shape>& shape) {
  shape->setColor(markColor);
  shape->setAlpha(0.3);
  showMarkAWhile(shape);
}

void logOnScreen(const std::string& message) {
  const ScreenBox& screen = app().screen;
  const auto line = std::make_shared<engine::Text>(message, screen.cx, screen.t + 100, engine::Font::system, 80);
  line->setColor({1, 0, 1});
  showMarkAWhile(line, 4000);
}

}  // namespace lib
