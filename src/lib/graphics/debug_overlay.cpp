#include "lib/graphics/debug_overlay.hpp"

#include <malloc.h>

#include <cstdio>
#include <typeinfo>

#include "engine/core/calls.hpp"
#include "engine/display/object.hpp"
#include "engine/graphics/texture.hpp"
#include "engine/run.hpp"
#include "engine/touch/touch.hpp"
#include "lib/app.hpp"
#include "lib/graphics/color.hpp"

namespace lib {
namespace {

engine::Color overlayRed() { return hexColor("#ff0000aa"); }

}  // namespace

int getDisplayObjectsNum(const engine::Group& group) {
  int count = 0;
  for (auto& child : group.children()) {
    const auto* inner = dynamic_cast<const engine::Group*>(child.get());
    count += inner ? getDisplayObjectsNum(*inner) : 1;
  }
  return count;
}

DebugOverlay::DebugOverlay() {
  const auto& screen = app().screen;
  text_ = engine::run().stage->add<engine::Text>("", screen.cx - 50, screen.t + 40, engine::Font::system, 64);
  text_->setAlpha(0.5);
  text_->setColor(overlayRed());
  refresh();
  frames_ = engine::run().events.listen<engine::FrameEvent>([this](engine::FrameEvent& frame) {
    ++frameCount_;
    text_->toFront();
    if (frame.time - refreshed_ < 1000) return;
    refresh();
    refreshed_ = frame.time;
    frameCount_ = 0;
  });
  removals_ = engine::run().events.listen<engine::Removal>([](engine::Removal& removal) {
    const std::string type = engine::readableName(typeid(removal.object).name());
    if (!dynamic_cast<engine::Group*>(&removal.object) || type.starts_with("engine::")) return;
    app().log.debug("class " + type.substr(type.rfind(':') + 1) + " removeSelf");
  });
}

void DebugOverlay::refresh() {
  text_->setText(getMemoryUsage() + " objects:" + std::to_string(getDisplayObjectsNum(*engine::run().stage)) +
                 " FPS: " + std::to_string(frameCount_));
}

std::string getMemoryUsage() {
  char line[100];
  std::snprintf(line, sizeof line, "system:%.0fKB texture:%.3fMB", mallinfo2().uordblks / 1024.0,
                engine::run().textures->totals().bytes / 1048576.0);
  return line;
}

void debugOnScreen(const std::string& message) {
  struct ScreenText {
    std::shared_ptr<engine::Text> line;
  };
  if (!app().log.debugMode) return;
  auto& line = app().shared<ScreenText>().line;
  if (line) return line->setText(message);
  line = engine::run().stage->add<engine::Text>(message, 0, app().screen.rh - 100, engine::Font::system, 64);
  line->setAlign(engine::Align::left);
  line->setAlpha(0.5);
  line->setColor(overlayRed());
}

std::shared_ptr<engine::Text> showTouches() {
  const ScreenBox& screen = app().screen;
  auto text = engine::run().stage->add<engine::Text>("", screen.r - 250, screen.t + 80, engine::Font::system, 60);
  text->setColor({1, 0, 0});
  engine::run().events.listen<engine::FrameEvent>(text->guard([text = text.get()](engine::FrameEvent&) {
    text->setText("TOUCHES:" + std::to_string(engine::run().touches->count()));
    text->toFront();
  }));
  return text;
}

}  // namespace lib
