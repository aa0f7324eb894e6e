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

#include "lib/game/action/action.hpp"

namespace lib {

/// Properties of "sys.delay".
struct Delay {
  double time = 0;  // ms
  std::function<void()> onBefore = {}, onAfter = {};
};

/// Of "sys.interruptable", which a request ends, and "sys.uninterruptable", which it does not.
struct Call {
  std::function<void(Action&)> main;
  std::function<void(Action&)> destroy = {};
  std::function<void(Action&, Priority)> interrupt = {};
};

class ActionManager {
 public:
  /// Knows "sys.delay", "sys.interruptable" and "sys.uninterruptable".
  ActionManager();
  ActionManager(const ActionManager&) = delete;
  ~ActionManager() { clearQueue(); }

  using Maker = std::function<std::unique_ptr<Action>(const std::any& properties)>;
  void registerAction(const std::string& name, Maker);
  void setNextAction(const std::string& name, const std::any& properties = {}, Priority = Priority::normal);
  /// Empty when nothing runs.
  const std::string& getCurrentActionName() const { return currentActionName_; }
  /// Ends all, the last one first.
  void clearQueue();

 private:
  friend class Action;
  void finish(Action&);
  void startNext();

  std::map<std::string, Maker> actions_;
  std::deque<std::shared_ptr<Action>> queue_;  // the first one runs
  std::string currentActionName_;
};

}  // namespace lib
