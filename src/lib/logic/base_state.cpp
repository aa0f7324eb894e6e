#include "lib/logic/base_state.hpp"

#include "lib/app.hpp"

namespace lib {

BaseState::BaseState(std::string stateName)
    : name(std::move(stateName)), logger_("state-" + name, app().log.debugMode) {}

void BaseState::removeSelf() {
  if (!std::exchange(tornDown_, true)) onDestroy();
}

void BaseState::runEnter(const StateEvent& event) {
  logger_.debug("enter");
  tornDown_ = false;
  enter(event);
}

Leave BaseState::runLeave(const StateEvent& event, std::function<void()>) {
  logger_.debug("leave");
  leave(event);
  removeSelf();
  return Leave::now;
}

void AsyncState::removeSelf() {
  poll_.cancelAll();
  BaseState::removeSelf();
}

void AsyncState::runEnter(const StateEvent& event) {
  poll_.cancelAll();
  completed_ = false;
  interruptable_ = false;
  BaseState::runEnter(event);
}

Leave AsyncState::runLeave(const StateEvent& event, std::function<void()> transition) {
  leave(event);
  poll_.setInterval(1, [this, transition] {
    if (!completed_) return;
    logger_.debug("leave");
    removeSelf();
    transition();
  });
  return Leave::later;
}

}  // namespace lib
