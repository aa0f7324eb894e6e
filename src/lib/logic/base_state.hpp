#pragma once
// The states of a `BaseStateMachine`, as objects. Derive from one of the two classes and override its hooks.
//
//   struct Sleeping : AsyncState {
//     Sleeping() : AsyncState("sleeping") {}
//     void leave(const StateEvent&) override { role.playAnim("wakeup", {.onComplete = [this] { ok(); }}); }
//   };

#include <any>
#include <functional>
#include <string>

#include "lib/core/logger.hpp"
#include "lib/logic/state_machine.hpp"
#include "lib/time/timer_manager.hpp"

namespace lib {

/// The event that a hook runs for. The first state is entered by the event "startup", from "none".
struct StateEvent {
  std::string name, from, to;
  std::any args = {};
};

class BaseState {
 public:
  explicit BaseState(std::string stateName);
  virtual ~BaseState() = default;

  const std::string name;
  virtual bool isAsync() const { return false; }
  /// Tears the state down, unless that has happened since it was last entered.
  virtual void removeSelf();

 protected:
  /// These two take part in every event that is named like the state, such as the event "sleep" for the state "sleep",
  /// wherever that event leads: `before` comes first and can cancel it by returning false, `after` comes last.
  virtual bool before(const StateEvent&) { return true; }
  virtual void after(const StateEvent&) {}
  virtual void enter(const StateEvent&) {}
  virtual void leave(const StateEvent&) {}
  /// Tears down what `enter` has set up: after `leave`, or when the machine goes.
  virtual void onDestroy() {}

 private:
  friend class AsyncState;
  friend class BaseStateMachine;
  virtual void runEnter(const StateEvent&);
  /// A state that returns `Leave::later` calls `transition` when it is done.
  virtual Leave runLeave(const StateEvent&, std::function<void()> transition);

  Logger logger_;
  bool tornDown_ = false;
};

/// A state that holds the machine in its transition, refusing all events, until the state declares itself done. The
/// change then follows in the next frame.
class AsyncState : public BaseState {
 public:
  using BaseState::BaseState;
  bool isAsync() const override { return true; }
  void removeSelf() override;

  /// Declares the state done.
  void ok() { completed_ = true; }
  /// Declares the state done if it is interruptable. A state that has just been entered is not.
  void interrupt() { completed_ = completed_ || interruptable_; }
  void setInterruptable(bool interruptable) { interruptable_ = interruptable; }
  bool isCompleted() const { return completed_; }

 private:
  void runEnter(const StateEvent&) override;
  Leave runLeave(const StateEvent&, std::function<void()> transition) override;

  TimerManager poll_;  // checks every frame whether the state is done, while it is being left
  bool completed_ = false, interruptable_ = false;
};

}  // namespace lib
