#include "engine/device/alert.hpp"

#include <SDL_messagebox.h>

#include "engine/core/calls.hpp"
#include "engine/display/text.hpp"
#include "engine/run.hpp"
#include "engine/touch/touch.hpp"

namespace engine {

namespace alerts {

constexpr double cardWidth = 900, margin = 60, radius = 48;
constexpr Color paper{1, 0.96F, 0.9F}, ink{0.23F, 0.16F, 0.15F}, button{0.31F, 0.64F, 0.82F};

/// Adds a rectangle with round corners, centred on a point.
void addCard(Group& parent, double x, double y, double width, double height, Color color) {
  const auto add = [&](auto shape) { shape->setColor(color); };
  add(parent.add<Rectangle>(x, y, width, height - 2 * radius));
  add(parent.add<Rectangle>(x, y, width - 2 * radius, height));
  for (double side : {-1, 1})
    for (double end : {-1, 1})
      add(parent.add<Circle>(x + side * (width / 2 - radius), y + end * (height / 2 - radius), radius));
}

/// Adds a centred line of text, in a smaller font if it would be wider than `room`.
void addLine(Group& parent, const std::string& text, double y, Font font, double size, double room, Color color) {
  auto line = parent.add<Text>(text, 0, y, font, size);
  line->setColor(color);
  if (line->width() > room) line->setFontSize(size * room / line->width());
}

/// Adds a button that calls `onTap` when the finger that came down on it is lifted on it.
void addButton(Group& parent, const std::string& label, double y, std::function<void()> onTap) {
  const auto choice = parent.add<Group>();
  choice->name = label;
  choice->setY(y);
  addCard(*choice, 0, 0, cardWidth - 2 * margin, 140, button);
  addLine(*choice, label, 0, Font::systemBold, 56, cardWidth - 4 * margin, paper);
  choice->listen<TouchEvent>([onTap = std::move(onTap), pressedBy = TouchId()](TouchEvent& touch) mutable {
    if (touch.phase == TouchPhase::began) pressedBy = touch.id;
    if (touch.phase == TouchPhase::ended && touch.id == pressedBy) onTap();
    return true;
  });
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
  addCard(*group, 0, 0, cardWidth, height, paper);
  addLine(*group, title, -height / 2 + 90, Font::systemBold, 72, cardWidth - 2 * margin, ink);
  addLine(*group, message, -height / 2 + 190, Font::system, 52, cardWidth - 2 * margin, ink);
  for (int i = 0; i < std::ssize(buttons); ++i) {
    const auto choose = [alert = group.get(), onChoice, i] {
      alert->remove();
      if (onChoice) onChoice(i + 1);
    };
    addButton(*group, buttons[i], -height / 2 + 340 + 160.0 * i, group->guard(choose));
  }
  // Whatever is added to the stage later must not cover the alert.
  group->own(run.events.listen<FrameEvent>([alert = group.get()](FrameEvent&) { alert->toFront(); }));
  run.touches->takeAway();  // a button that is being held must not be released under the alert
}

void systemAlert(const std::string& title, const std::string& message) {
  SDL_ShowSimpleMessageBox(SDL_MESSAGEBOX_ERROR, title.c_str(), message.c_str(), nullptr);
}

}  // namespace engine
