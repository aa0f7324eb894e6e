#include "engine/device/alert.hpp"

#include "engine/core/calls.hpp"
#include "engine/display/text.hpp"
#include "engine/run.hpp"
#include "engine/touch/touch.hpp"

namespace engine {

namespace alerts {

constexpr double width = 900, edge = 60, radius = 48;
constexpr Color paper{1, 0.96F, 0.9F}, ink{0.23F, 0.16F, 0.15F}, button{0.31F, 0.64F, 0.82F};

/// A box with round corners, its centre at a point.
void addCard(Group& parent, double x, double y, double width, double height, Color color) {
  const auto add = [&](auto shape) { shape->setColor(color); };
  add(parent.add<Rectangle>(x, y, width, height - 2 * radius));
  add(parent.add<Rectangle>(x, y, width - 2 * radius, height));
  for (double side : {-1, 1})
    for (double end : {-1, 1})
      add(parent.add<Circle>(x + side * (width / 2 - radius), y + end * (height / 2 - radius), radius));
}

void addLine(Group& parent, const std::string& text, double y, Font font, double size, double room, Color color) {
  auto line = parent.add<Text>(text, 0, y, font, size);
  line->setColor(color);
  if (line->width() > room) line->setFontSize(size * room / line->width());
}

}  // namespace alerts

void alert(const std::string& title, const std::string& message, const std::vector<std::string>& buttons,
           std::function<void(int)> onChoice) {
  using namespace alerts;
  Run& run = engine::run();
  const std::string name = "alert: " + title + " " + message;
  if (run.stage->find(name)) return;
  auto group = run.stage->add<Group>();
  group->name = name;
  group->setPosition(Screen::contentWidth / 2, Screen::contentHeight / 2);
  auto cover = group->add<Rectangle>(0, 0, run.screen.visible.width, run.screen.visible.height);
  cover->setColor({0, 0, 0, 0.4F});
  cover->listen<TouchEvent>([](TouchEvent&) { return true; });

  const double height = 310 + 160.0 * buttons.size();
  addCard(*group, 0, 0, width, height, paper);
  addLine(*group, title, -height / 2 + 90, Font::systemBold, 72, width - 2 * edge, ink);
  addLine(*group, message, -height / 2 + 190, Font::system, 52, width - 2 * edge, ink);
  for (size_t i = 0; i < buttons.size(); ++i) {
    auto choice = group->add<Group>();
    choice->name = buttons[i];
    choice->setY(-height / 2 + 340 + 160.0 * i);
    addCard(*choice, 0, 0, width - 2 * edge, 140, button);
    addLine(*choice, buttons[i], 0, Font::systemBold, 56, width - 4 * edge, paper);
    choice->listen<TouchEvent>(group->guard([=, alert = group.get(), pressedBy = TouchId()](TouchEvent& touch) mutable {
      if (touch.phase == TouchPhase::began) pressedBy = touch.id;
      if (touch.phase != TouchPhase::ended || touch.id != pressedBy) return true;
      alert->remove();
      if (onChoice) onChoice(static_cast<int>(i) + 1);
      return true;
    }));
  }
  // What comes later must not cover it.
  group->data<ScopedSubscription>() =
      run.events.listen<FrameEvent>([alert = group.get()](FrameEvent&) { alert->toFront(); });
  run.touches->takeAway();  // a button that is being held must not be released under the alert
}

}  // namespace engine
