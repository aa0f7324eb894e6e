#pragma once
// One thing that an owner does: idle, dance, sleep. It ends itself with `over()`.

#include <memory>
#include <string>

namespace lib {

class ActionManager;

/// How much a new request presses the running action. A delay gives way to `stopDelay` alone.
enum class Priority { normal, high, stopDelay };

class Action : public std::enable_shared_from_this<Action> {
 public:
  virtual ~Action() = default;
  const std::string& name() const { return name_; }

  virtual void start() {}
  /// A new action waits. Told once, however many requests come.
  virtual void onInterrupt(Priority) { over(); }
  /// It is over, or its manager goes.
  virtual void onDestroy() {}
  /// It was dropped before it started.
  virtual void onRemove() {}

  /// The next one starts at once. A second call does nothing.
  void over();

 protected:
  ActionManager& manager() const { return *manager_; }

 private:
  friend class ActionManager;
  std::string name_;
  ActionManager* manager_ = nullptr;
  bool started_ = false, interrupted_ = false, over_ = false;
};

}  // namespace lib
