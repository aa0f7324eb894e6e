#include "levels/mini_games/mini_game_base.hpp"

#include "engine/run.hpp"
#include "lib/app.hpp"
#include "lib/time/slide_toggle.hpp"

namespace levels {

namespace {

const Value* fieldOf(const engine::DisplayObject& object, std::string_view name) {
  const auto* fields = object.findData<LevelFields>();
  if (!fields) return nullptr;
  const auto found = fields->find(name);
  return found == fields->end() ? nullptr : &found->second;
}

}  // namespace

std::string textField(const engine::DisplayObject& object, std::string_view name) {
  const Value* value = fieldOf(object, name);
  return value ? TypeParser::string(*value, std::string(name)) : "";
}

std::optional<double> numberField(const engine::DisplayObject& object, std::string_view name) {
  const Value* value = fieldOf(object, name);
  return value ? std::optional(TypeParser::number(*value, std::string(name))) : std::nullopt;
}

MiniGameBase::MiniGameBase(const MiniGameParts& parts)
    : lib::Context(parts.ctx),
      ctx(parts.ctx),
      view(ctx.service<HostGroups>()->miniGameGroup->add<engine::Group>()),
      sounds(*this),
      objects(parts.objects),
      gameEndObject(parts.gameEndObject),
      params(parts.params),
      others_(ctx.actionSignal.listen<MiniGameBase>("mini_game_shown", [this](MiniGameBase& shown) {
        if (&shown != this) hide();
      })) {}

MiniGameBase::~MiniGameBase() { view->remove(); }

// The panel.

void MiniGameBase::setPanel(std::shared_ptr<engine::DisplayObject> panel, engine::Point place) {
  panel_ = std::move(panel);
  shownY_ = place.y;
  hiddenY_ = lib::app().screen.b + 0.85 * panel_->height();
  panel_->setPosition(place.x, hiddenY_);
}

void MiniGameBase::show() {
  if (!panel_) return;
  ctx.actionSignal.emit("mini_game_shown", *this);
  lib::objectTransIn(*panel_, {.easing = engine::Easing::outQuad, .y = shownY_, .transMgr = &transMgr});
}

void MiniGameBase::hide() {
  if (panel_) lib::objectTransOut(*panel_, {.easing = engine::Easing::outQuad, .y = hiddenY_, .transMgr = &transMgr});
}

// Parts and settings.

ObjectRef MiniGameBase::findPart(std::string_view id) const {
  const Objects parts = findParts(id);
  return parts.empty() ? nullptr : parts.back();
}

Objects MiniGameBase::findParts(std::string_view id) const {
  Objects parts = objects;
  std::erase_if(parts, [&](auto& object) { return extId(*object) != id; });
  return parts;
}

std::optional<double> MiniGameBase::numberParam(const std::string& name) const {
  const auto found = params.find(name);
  return found == params.end() ? std::nullopt : std::optional(TypeParser::number(found->second, name));
}

std::string MiniGameBase::textParam(const std::string& name, const std::string& otherwise) const {
  const auto found = params.find(name);
  return found == params.end() ? otherwise : TypeParser::string(found->second, name);
}

// Triggers and actions.

void MiniGameBase::clear(const std::vector<std::string>& variables) {
  timerMgr.cancelAll();
  for (const auto& name : variables) ctx.setVariable(name, std::nullopt);
}

bool MiniGameBase::isVariable(const char* reference, std::string_view text) const {
  const auto value = ctx.getVariable(reference);
  const auto* held = value ? std::get_if<std::string>(&*value) : nullptr;
  return held && *held == text;
}

void MiniGameBase::playerTrigger(const ObjectRef& object, std::string_view suffix) {
  if (object) ctx.raise(*object, suffix);
}

void MiniGameBase::runOn(const ObjectRef& object, std::string_view actions) {
  if (object) ctx.runActions(actions, *object);
}

void MiniGameBase::setMotors(const ObjectRef& object, const std::string& pattern, std::optional<double> speed) {
  runOn(object, "qm_joint_ctrl,pattern=" + pattern + ",maxMotorTorque=float#" + std::to_string(strongTorque) +
                    ",isMotorEnabled=bool#" + (speed ? "true" : "false") + ",motorSpeed=float#" +
                    std::to_string(speed.value_or(0)));
}

void MiniGameBase::driveAway(const ObjectRef& vehicle, std::function<void()> onGone) {
  if (!vehicle) return;
  constexpr double speed = -300;
  setMotors(vehicle, "wheel_joint", speed);
  const auto isGone = [vehicle] { return vehicle->contentBounds().xMin > lib::app().screen.r; };
  timerMgr.peroidCheck(20, isGone, [this, vehicle, onGone = std::move(onGone)] {
    setMotors(vehicle, "wheel_joint", {});
    runOn(vehicle, "game_camera_transform,resume=true");
    onGone();
    playerTrigger(gameEndObject);  // this may end the level, and the game with it
  });
}

void MiniGameBase::takeOffStage(const Objects& things) {
  for (const auto& thing : things) {
    if (thing->removed()) continue;
    thing->setVisible(false);
    if (const auto body = engine::run().physics->body(*thing)) body->setSensor(true);
  }
}

}  // namespace levels
