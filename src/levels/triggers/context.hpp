#pragma once
// What the triggers and actions of one level scene share: its objects, its variables, its signals, and everything that
// actions have made and that must go with the level.
//
//   ctx.runActions("spin,speed=90;hop,target=frog,delay=300", *wheel);

#include <any>
#include <map>
#include <typeindex>

#include "engine/physics/physics.hpp"
#include "levels/loader_manager.hpp"
#include "levels/triggers/action.hpp"
#include "lib/context.hpp"

namespace levels {

class Parser;
struct ActionText;

/// The kinds of things that actions leave with the context, in the order in which they are destroyed.
enum class Kept {
  mdragger,
  physicsJoints,  // under the identity text of their target
  spineObjects,
  weather,
  particles,
  miniGames,      // under the identity text of their level's main layer
  insertedGames,  // under the id that their action gave them
  physicsParticles,
  drawLayers,
  music,
};

/// Groups of the host's screen in which some actions put what they make. The host offers them with `provide`, and
/// leaves null what it has no place for.
struct HostGroups {
  std::shared_ptr<engine::Group> miniGameGroup, darkGroup, drawLayerGroup, clouds;
};

/// The actions of a level use its timers, tweens and sounds. They pause and end with the host, and also end with the
/// level alone; nothing else of the host's does.
class LevelActionContext : public lib::Context {
 public:
  /// The manager and the view must outlive the context.
  LevelActionContext(lib::Context& host, LoaderManager&, engine::Group& view, ActionManager actions = {});
  /// Silences all triggers and actions and destroys what is kept.
  ~LevelActionContext();

  LoaderManager& levelLoader;
  engine::Group& view;
  const ActionManager actions;
  /// The game's name, with which the sound keys of its characters begin.
  std::string name;
  /// Set while the context has a parser.
  Parser* parser = nullptr;
  /// `customSignal` carries the triggers, see `raise`. `actionSignal` is for actions to talk to each other.
  lib::Signals customSignal, actionSignal;

  /// Offers actions something of the host's whose type this library does not know, like a car or a camera. It must
  /// outlive the context.
  template <class T>
  void provide(T& service) {
    services_[typeid(T)] = &service;
  }
  /// Returns what the host has provided as this type, or null.
  template <class T>
  T* service() const {
    const auto found = services_.find(typeid(T));
    return found == services_.end() ? nullptr : static_cast<T*>(found->second);
  }

  // Variables. A reference is a text that begins with "$".
  Properties variables;
  /// Returns the value of a reference, which is nothing for an unset variable. Any other text stands for itself.
  std::optional<Value> getVariable(const std::string& text) const;
  /// Sets a variable, or removes it when the value is empty. Does nothing unless `reference` begins with "$".
  void setVariable(const std::string& reference, std::optional<Value>);
  /// Returns the last sprite of a level that has this name, or the name that this reference holds; or null.
  ObjectRef findLevelObject(const std::string& name, const QuillmapLoader* level) const;

  // Action strings; action_string.hpp tells their form. The actions act on `object` unless they name another target of
  // its level. A mistake throws before any of them runs.
  /// Reads a single action. `options` add to its properties or replace them.
  ActionRef createAction(std::string_view text, engine::DisplayObject& object, const Properties& options = {});
  std::any runAction(std::string_view text, engine::DisplayObject& object, const Properties& options = {});
  std::vector<ActionRef> createActions(std::string_view text, engine::DisplayObject& object);
  void runActions(std::string_view text, engine::DisplayObject& object);

  /// Returns the name of one of an object's trigger signals, such as that with the suffix "_camera".
  static std::string signalName(engine::DisplayObject&, std::string_view suffix);
  /// Emits that signal with the object, which runs the trigger's actions at once.
  void raise(engine::DisplayObject&, std::string_view suffix);

  // These subscriptions end with the context, unless they are cancelled before.
  /// Calls back 10 ms after the object's first contact with its partner has begun, or after their last one has ended.
  /// Contacts that are older than the watch do not count.
  engine::Subscription watchContacts(engine::DisplayObject&, engine::DisplayObject& partner, engine::Collision::Phase,
                                     bool repeatable, std::function<void()>);
  /// Makes any other subscription end with the context, and returns it.
  engine::Subscription own(engine::Subscription);

  /// Keeps something whose destructor cleans up, until it is dropped or the context ends. Keys need not be unique.
  template <class T>
  T& keep(Kept kind, std::string key, std::shared_ptr<T> thing) {
    kept_[kind].push_back({std::move(key), thing});
    return *thing;
  }
  /// Returns the first thing under that key, if it was kept as this type; or null.
  template <class T>
  std::shared_ptr<T> findKept(Kept kind, const std::string& key) {
    const auto* thing = std::any_cast<std::shared_ptr<T>>(findThing(kind, key));
    return thing ? *thing : nullptr;
  }
  /// Lets go of the first thing under that key, if there is one.
  void drop(Kept, const std::string& key);

  /// Drops the joint that an action has made on an object.
  void clearTargetJoint(engine::DisplayObject& target) { drop(Kept::physicsJoints, identityText(target)); }
  template <class T>
  std::shared_ptr<T> findTargetJoint(engine::DisplayObject& target) {
    return findKept<T>(Kept::physicsJoints, identityText(target));
  }
  /// Returns the inserted game with that id or, without an id, the game of the level; or null.
  template <class T>
  std::shared_ptr<T> findMiniGame(const QuillmapLoader& level, const std::string& id = {}) {
    return id.empty() ? findKept<T>(Kept::miniGames, identityText(*level.layer)) : findKept<T>(Kept::insertedGames, id);
  }

 private:
  struct Thing {
    std::string key;
    std::any holder;
  };
  std::any* findThing(Kept, const std::string& key);
  ActionRef create(ActionText, engine::DisplayObject& object);

  std::map<std::type_index, void*> services_;
  std::map<Kept, std::vector<Thing>> kept_;
  std::vector<engine::ScopedSubscription> subscriptions_;
};

}  // namespace levels
