#include "app/games/base_game.hpp"

#include "engine/run.hpp"
#include "lib/graphics/display_ext.hpp"

namespace app {

BaseGame::BaseGame(engine::Group& container, std::string soundSet)
    : container(container), sounds_(std::move(soundSet)) {}

void BaseGame::create() {
  onCreate();
  context.signals.emit("game_create");
}

void BaseGame::start() {
  onStart();
  context.signals.emit("game_start");
  frames_ = context.eachFrame([this](double delta) { onFrame(delta); });
  systemEvents_ = engine::run().events.listen<engine::SystemEvent>([this](engine::SystemEvent event) {
    if (event == engine::SystemEvent::suspend) onSystemSuspend();
    if (event == engine::SystemEvent::resume) onSystemResume();
  });
}

void BaseGame::exit() {
  frames_.cancel();
  systemEvents_.cancel();
  lib::removeAllEvent(container);
  sounds_.stop();
  context.signals.emit("game_exit");
  context.end();
  onExit();
}

void BaseGame::pause() {
  if (isPaused()) return;
  sounds_.pause();
  context.signals.emit("game_pause");
  context.pause();
  onPause();
}

void BaseGame::resume() {
  if (!isPaused()) return;
  sounds_.resume();
  context.signals.emit("game_resume");
  context.resume();
  onResume();
}

void BaseGame::manualPause() {
  isManualPaused_ = true;
  pause();
}

void BaseGame::manualResume() {
  if (std::exchange(isManualPaused_, false)) resume();
}

void BaseGame::onSystemSuspend() {
  context.signals.emit("game_suspend");
  pause();
}

void BaseGame::onSystemResume() {
  if (!isManualPaused_) resume();
}

}  // namespace app
