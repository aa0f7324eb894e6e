#include "config/start.hpp"

#include "app/lib/scene_helper.hpp"
#include "app/ui/status/logo.hpp"
#include "config/display.hpp"
#include "config/scenes.hpp"
#include "engine/files/files.hpp"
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

/// Folders that the last run could not delete while it showed them.
void deleteListedPaths() {
  const Json listed = Data::load("delete.data", Json::array());
  if (listed.empty()) return;
  auto& files = *engine::run().files;
  for (const Json& path : listed) {
    // Only what has a name of its own: "" or "./" would be all the child's works.
    if (path.is_string() && path.get<std::string>().find_first_not_of("./") != std::string::npos)
      files.removeDirRecursive(path);
  }
  std::ignore = Data::save("delete.data", Json::array());  // it has told the user
}

void prepare() {
  auto& app = lib::app();
  if (const Json opened = Data::load("level_open.data", 3); opened.is_number_integer())
    app.config.game.openedLevelNum = opened;
  if (app.log.debugMode) app.shared<lib::DebugOverlay>();
  Data::load("install_id", lib::uuid());
  deleteListedPaths();
  tiva::registerCrashReporter(app.config.network);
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

void startWith(const std::string& scene) {
  setUpDisplay();
  prepare();
  engine::run().scenes->go(scene);
}

}  // namespace config
