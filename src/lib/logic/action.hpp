#pragma once
// One thing that a character or another owner does, such as idling or dancing. An `ActionManager` runs it. A subclass
// overrides the hooks, and calls `over()` when it is done.

#include <functional>
#include <memory>
#include <string>

namespace lib {

class ActionManager;

/// How urgently a new request asks the running action to end. "sys.delay" gives way only to `stopDelay`.
enum class Priority { normal, high, stopDelay };

class Action : public std::enable_shared_from_this<Action> {
 public:
  virtual ~Action() = default;
  const std::string& name() const { return name_; }

  virtual void start() {}
  /// Called when another action is waiting. It is called only once, however many requests follow.
  virtual void onInterrupt(Priority) { over(); }
  /// Called once when the action is over, or when its manager's queue is cleared.
  virtual void onDestroy() {}
  /// Called in place of all other hooks if a newer request drops the action before it has started.
  virtual void onRemove() {}

  /// Ends the action, and starts the waiting one at once. A second call does nothing.
  void over();

 protected:
  ActionManager& manager() const { return *manager_; }

 private:
  friend class ActionManager;
  std::function<void(Action&, Priority)> interruptHook_;
  std::string name_;
  ActionManager* manager_ = nullptr;
  bool started_ = false, interrupted_ = false, over_ = false;
};

}  // namespace lib
