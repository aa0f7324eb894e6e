#pragma once
// Runs actions one at a time. A new request drops those that wait, asks the running one to end, and starts when it has.
//
//   actions.registerAction("wave", [this](const std::any&) { return std::make_unique<Wave>(role); });
//   actions.setNextAction("wave");
//   actions.setNextAction("sys.delay", Delay{.time = 500, .onAfter = [this] { bow(); }});

#include <any>
#include <deque>
#include <functional>
#include <map>
#include <memory>
#include <string>

#include "lib/logic/action.hpp"

namespace lib {

/// The properties of "sys.delay", which calls `onBefore`, waits, and calls `onAfter` unless it was ended early.
struct Delay {
  double time = 0;  // ms
  std::function<void()> onBefore = {}, onAfter = {};
};

/// The properties of "sys.interruptable" and "sys.uninterruptable". Both call `main` and are then over. A request that
/// arrives during `main` calls `interrupt` and ends the first kind at once, while the second kind ignores it.
struct Call {
  std::function<void(Action&)> main;
  std::function<void(Action&)> destroy = {};
  std::function<void(Action&, Priority)> interrupt = {};
};

class ActionManager {
 public:
  /// Registers "sys.delay", "sys.interruptable", "sys.uninterruptable", and "sys.empty", which waits for an interrupt.
  ActionManager();
  ActionManager(const ActionManager&) = delete;
  ~ActionManager() { clearQueue(); }

  using Maker = std::function<std::unique_ptr<Action>(const std::any& properties)>;
  void registerAction(const std::string& name, Maker);
  /// Makes the named action from the properties, and runs it next. Throws for a name that is not registered.
  /// `onInterrupt`, if it is given, takes the place of the action's own hook of that name.
  void setNextAction(const std::string& name, const std::any& properties = {}, Priority = Priority::normal,
                     std::function<void(Action&, Priority)> onInterrupt = {});
  /// Ends the running action from outside. Throws for any other action.
  void finishAction(Action&);
  /// Returns an empty text while nothing runs.
  const std::string& getCurrentActionName() const { return currentActionName_; }
  /// Ends the waiting and the running action, in that order, without starting another.
  void clearQueue();

 private:
  friend class Action;
  void finish(Action&);
  void startNext();

  std::map<std::string, Maker> actions_;
  std::deque<std::shared_ptr<Action>> queue_;  // the first one is running
  std::string currentActionName_;
};

}  // namespace lib
