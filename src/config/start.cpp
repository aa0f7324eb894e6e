#include "config/start.hpp"

#include "app/lib/scene_helper.hpp"
#include "app/model/works.hpp"
#include "app/setting/sounds.hpp"
#include "app/ui/status/logo.hpp"
#include "config/display.hpp"
#include "config/scenes.hpp"
#include "engine/run.hpp"
#include "extlib/tiva_services/network/report.hpp"
#include "lib/app.hpp"
#include "lib/collections/data_manager.hpp"
#include "lib/system/debug_overlay.hpp"
#include "lib/system/random.hpp"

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
  tiva::registerCrashReporter(app.config.network);
  app::setUpSounds();
  addScenes(*engine::run().scenes);
}

}  // namespace

void start() {
  engine::run().events.listen<engine::SystemEvent>([](engine::SystemEvent event) {
    if (event != engine::SystemEvent::start) return;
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
