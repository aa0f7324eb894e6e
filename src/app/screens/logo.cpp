#include "app/screens/logo.hpp"

#include "app/screens/my_scene.hpp"
#include "engine/display/shapes.hpp"
#include "engine/run.hpp"
#include "engine/time/tweens.hpp"
#include "lib/app.hpp"
#include "lib/touch/touch_manager.hpp"

namespace app {
namespace {

struct StandingLogo {
  std::shared_ptr<engine::Group> group;
};
auto& standingLogo() { return lib::app().shared<StandingLogo>().group; }

}  // namespace

void Logo::create() {
  const auto& screen = lib::app().screen;
  const auto logo = standingLogo() = engine::run().stage->add<engine::Group>();
  logo->name = "logo";
  logo->setPosition(screen.cx, screen.cy);
  logo->add<engine::Rectangle>(0, 0, screen.rw, screen.rh);
  logo->addImage("assets/images/logo/logo.png", engine::Size{290, 126});
  lib::addTouchBlocker(*logo);
  logo->own(engine::run().events.listen<SceneChangeFailed>([](auto&) { destroy(); }));
}

bool Logo::stands() { return standingLogo() != nullptr; }

void Logo::destroy(std::function<void()> onComplete) {
  const auto logo = std::exchange(standingLogo(), nullptr);
  if (!logo) return;
  const auto leave = [onComplete](engine::DisplayObject& faded) {
    faded.remove();
    if (onComplete) onComplete();
  };
  engine::run().tweens->to(*logo, {.time = 300, .delay = 1000, .alpha = 0, .onComplete = leave});
}

}  // namespace app
