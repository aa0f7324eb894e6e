#include "lib/graphics/debug_overlay.hpp"

#include <malloc.h>

#include <cstdio>

#include "engine/graphics/texture.hpp"
#include "engine/run.hpp"
#include "lib/app.hpp"
#include "lib/graphics/color.hpp"

namespace lib {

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
  text_->setColor(hexColor("#ff0000aa"));
  refresh();
  frames_ = engine::run().events.listen<engine::FrameEvent>([this](engine::FrameEvent& frame) {
    ++frameCount_;
    text_->toFront();
    if (frame.time - refreshed_ < 1000) return;
    refresh();
    refreshed_ = frame.time;
    frameCount_ = 0;
  });
}

void DebugOverlay::refresh() {
  char line[200];
  std::snprintf(line, sizeof line, "system:%.0fKB texture:%.3fMB objects:%d FPS: %d", mallinfo2().uordblks / 1024.0,
                engine::run().textures->totals().bytes / 1048576.0, getDisplayObjectsNum(*engine::run().stage),
                frameCount_);
  text_->setText(line);
}

}  // namespace lib
