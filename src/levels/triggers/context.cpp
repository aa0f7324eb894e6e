#include "levels/triggers/context.hpp"

#include <algorithm>
#include <set>

#include "engine/core/calls.hpp"
#include "levels/triggers/action_string.hpp"

namespace levels {

using engine::DisplayObject;

LevelActionContext::LevelActionContext(lib::Context& host, LoaderManager& levelLoader, engine::Group& view,
                                       ActionManager actions)
    : lib::Context(host), levelLoader(levelLoader), view(view), actions(std::move(actions)) {}

LevelActionContext::~LevelActionContext() {
  end();
  customSignal.clearAll();
  actionSignal.clearAll();
  // Each list is taken out first, because a destructor may drop other things.
  while (!kept_.empty()) {
    auto things = kept_.extract(kept_.begin());
    for (Thing& thing : things.mapped()) thing.holder.reset();
  }
  subscriptions_.clear();
}

// Variables.

std::optional<Value> LevelActionContext::getVariable(const std::string& text) const {
  if (!text.starts_with('$')) return text;
  const auto found = variables.find(text.substr(1));
  if (found == variables.end()) return std::nullopt;
  return found->second;
}

void LevelActionContext::setVariable(const std::string& reference, std::optional<Value> value) {
  if (!reference.starts_with('$')) return;
  if (value)
    variables[reference.substr(1)] = std::move(*value);
  else
    variables.erase(reference.substr(1));
}

ObjectRef LevelActionContext::findLevelObject(const std::string& name, const QuillmapLoader* level) const {
  const auto value = getVariable(name);
  const auto* uniqueName = value ? std::get_if<std::string>(&*value) : nullptr;
  return uniqueName ? levelLoader.spriteWithUniqueName(*uniqueName, level) : nullptr;
}

// Action strings.

ActionRef LevelActionContext::create(ActionText action, DisplayObject& object) {
  ObjectRef target = object.ref();
  const auto named = action.properties.extract("target");
  if (named) {
    const std::string targetName = TypeParser::string(named.mapped(), "target");
    target = findLevelObject(targetName, levelOf(object).get());
    if (!target)
      throw engine::Error("target " + targetName + " not exist in " + qmNode(object).levelName + " (!" +
                          qmNode(object).qmUniqueName + ")");
  }
  return actions.create({.ctx = *this,
                         .name = std::move(action.name),
                         .target = *target,
                         .properties = std::move(action.properties),
                         .hasTargetProp = bool(named),
                         .targetAltering = target.get() != &object});
}

ActionRef LevelActionContext::createAction(std::string_view text, DisplayObject& object, const Properties& options) {
  ActionText action = parseAction(text);
  for (const auto& [key, value] : options) action.properties[key] = value;
  return create(std::move(action), object);
}

std::any LevelActionContext::runAction(std::string_view text, DisplayObject& object, const Properties& options) {
  return createAction(text, object, options)->execute();
}

std::vector<ActionRef> LevelActionContext::createActions(std::string_view text, DisplayObject& object) {
  std::vector<ActionRef> created;
  for (ActionText& action : parseActions(text)) created.push_back(create(std::move(action), object));
  return created;
}

void LevelActionContext::runActions(std::string_view text, DisplayObject& object) {
  const auto held = object.ref();
  for (const auto& action : createActions(text, object)) action->execute();
}

// Signals and subscriptions.

std::string LevelActionContext::signalName(DisplayObject& object, std::string_view suffix) {
  return "on_" + identityText(object) + std::string(suffix);
}

void LevelActionContext::raise(DisplayObject& object, std::string_view suffix) {
  customSignal.emit(signalName(object, suffix), object);
}

engine::Subscription LevelActionContext::own(engine::Subscription subscription) {
  // Ended subscriptions are swept out only when the list would grow, so that adding one stays cheap.
  if (subscriptions_.size() == subscriptions_.capacity())
    std::erase_if(subscriptions_, [](auto& old) { return !old.active(); });
  subscriptions_.emplace_back(subscription);
  return subscription;
}

engine::Subscription LevelActionContext::watchContacts(DisplayObject& object, DisplayObject& partner,
                                                       engine::Collision::Phase wanted, bool repeatable,
                                                       std::function<void()> call) {
  const auto self = std::make_shared<engine::Subscription>();
  std::multiset<std::pair<int, int>> touching;  // pairs of elements
  *self = object.listen<engine::Collision>([=, this, partner = partner.weak()](auto& collision) mutable {
    if (&collision.other != partner.lock().get()) return;
    const std::pair elements(collision.selfElement, collision.otherElement);
    const bool wasApart = touching.empty();
    if (collision.phase == engine::Collision::Phase::began)
      touching.insert(elements);
    else
      touching.extract(elements);
    if (collision.phase != wanted || touching.empty() == wasApart) return;
    timerMgr.setTimeout(10, call);
    if (!repeatable) self->cancel();
  });
  return own(*self);
}

// Things that actions leave with the context.

std::any* LevelActionContext::findThing(Kept kind, const std::string& key) {
  auto& things = kept_[kind];
  const auto found = std::ranges::find(things, key, &Thing::key);
  return found == things.end() ? nullptr : &found->holder;
}

void LevelActionContext::drop(Kept kind, const std::string& key) {
  auto& things = kept_[kind];
  const auto found = std::ranges::find(things, key, &Thing::key);
  if (found == things.end()) return;
  const Thing last = std::move(*found);  // its destructor runs when the list is in order again
  things.erase(found);
}

}  // namespace levels
