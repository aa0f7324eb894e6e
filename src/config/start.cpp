#include "config/start.hpp"

#include "app/screens/logo.hpp"
#include "app/screens/my_scene.hpp"
#include "app/sounds.hpp"
#include "app/works/works.hpp"
#include "config/display.hpp"
#include "config/scenes.hpp"
#include "engine/run.hpp"
#include "lib/app.hpp"
#include "lib/core/random.hpp"
#include "lib/files/data.hpp"
#include "lib/graphics/debug_overlay.hpp"
#include "server/report.hpp"

namespace config {
namespace {

using lib::Data;
using lib::Json;

/// Does all that must be done once before the first scene is built.
void prepare() {
  auto& app = lib::app();
  if (const Json opened = Data::load("level_open.data", 3); opened.is_number_integer())
    app.config.game.openedLevelNum = opened;
  if (app.log.debugMode) app.shared<lib::DebugOverlay>();
  Data::load("install_id", lib::uuid());  // writes the record at the first start
  app::Works::tidyUp();
  server::registerCrashReporter(app.config.network);
  app::setUpSounds();
  addScenes(*engine::run().scenes);
}

}  // namespace

void start() {
  engine::run().events.listen<engine::SystemEvent>([](engine::SystemEvent event) {
    if (event == engine::SystemEvent::suspend) lib::app().log.debug("Init@ applicationSuspend");
    if (event == engine::SystemEvent::resume) lib::app().log.debug("Init@ applicationResume");
    if (event != engine::SystemEvent::start) return;
    lib::app().log.debug("Init@ applicationStart");
    setUpDisplay();
    app::Logo::create();
    engine::run().timers->start(100, [](auto&) {
      prepare();
      app::gotoScene(app::SceneInfo::home());
    });
  });
}

void startWith(const std::string& scene, const std::any& parameters) {
  setUpDisplay();
  prepare();
  engine::run().scenes->go(scene, parameters);
}

}  // namespace config
