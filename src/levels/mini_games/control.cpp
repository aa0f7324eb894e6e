#include "levels/mini_games/control.hpp"

#include "engine/core/calls.hpp"
#include "levels/triggers/parser.hpp"
#include "lib/app.hpp"

namespace levels {

std::vector<ActionRef>& steeredActions(engine::DisplayObject& object) {
  return object.data<Triggers>().actions["onPlayerTrigger"];
}

Control::Control(const MiniGameParts& parts, const Defaults& defaults)
    : MiniGameBase(parts), stickRadius(numberParam("stickRadius") ? numberParam("stickRadius") : defaults.stickRadius) {
  const std::string kind = textParam("ext_typename", defaults.typeName);
  const bool isCrank = kind == "controller_joystick" || kind == "controller_joystick_three";
  const std::string ui = textParam("ext_ui", isCrank ? "joystick" : defaults.ui);
  controller = std::make_unique<Controller>(*this, kind, ui);
  view->insert(controller->view);
  setPanel(controller->view, controller->initPosition());
}

void Control::start() {
  if (isStopped) return;
  lib::app().log.debug(engine::readableName(typeid(*this).name()));
  show();
  controller->enableAll();
}

void Control::stop() {
  hide();
  controller->disableAll();
}

void Control::onControlUpdate(const ObjectRef& object, const ControlUpdate& update) {
  for (const auto& action : steeredActions(*object)) action->onControlUpdate(update);
}

}  // namespace levels
