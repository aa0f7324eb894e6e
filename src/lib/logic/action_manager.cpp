#include "lib/logic/action_manager.hpp"

#include <algorithm>
#include <utility>

#include "engine/core/calls.hpp"
#include "engine/run.hpp"
#include "engine/time/timers.hpp"
#include "lib/app.hpp"

namespace lib {

namespace actions {

class DelayAction : public Action {
 public:
  explicit DelayAction(Delay properties) : properties_(std::move(properties)) {}
  void start() override {
    if (properties_.onBefore) properties_.onBefore();
    if (ended_) return;
    timer_ = engine::run().timers->start(properties_.time, [this](engine::Timer&) {
      const auto held = shared_from_this();  // `onAfter` may destroy the manager
      if (properties_.onAfter) properties_.onAfter();
      over();
    });
  }
  void onInterrupt(Priority priority) override {
    if (priority == Priority::stopDelay) over();
  }
  void onDestroy() override {
    ended_ = true;
    if (timer_) timer_->cancel();
  }

 private:
  Delay properties_;
  engine::TimerRef timer_;
  bool ended_ = false;
};

class CallAction : public Action {
 public:
  CallAction(Call call, bool interruptable) : call_(std::move(call)), interruptable_(interruptable) {}
  void start() override {
    call_.main(*this);
    over();
  }
  void onInterrupt(Priority priority) override {
    if (!interruptable_) return;
    if (call_.interrupt) call_.interrupt(*this, priority);
    over();
  }
  void onDestroy() override {
    if (call_.destroy) call_.destroy(*this);
  }

 private:
  Call call_;
  bool interruptable_;
};

}  // namespace actions

void Action::over() {
  if (over_) return;
  over_ = true;
  Logger("action-" + name_, app().log.debugMode).debug("over");
  const auto self = shared_from_this();  // the queue may hold the last reference
  onDestroy();
  manager_->finish(*this);
}

ActionManager::ActionManager() {
  registerAction("sys.delay", [](const std::any& properties) {
    return std::make_unique<actions::DelayAction>(std::any_cast<Delay>(properties));
  });
  registerAction("sys.interruptable", [](const std::any& properties) {
    return std::make_unique<actions::CallAction>(std::any_cast<Call>(properties), /*interruptable=*/true);
  });
  registerAction("sys.uninterruptable", [](const std::any& properties) {
    return std::make_unique<actions::CallAction>(std::any_cast<Call>(properties), /*interruptable=*/false);
  });
  registerAction("sys.empty", [](const std::any&) { return std::make_unique<Action>(); });
}

void ActionManager::registerAction(const std::string& name, Maker maker) { actions_[name] = std::move(maker); }

void ActionManager::setNextAction(const std::string& name, const std::any& properties, Priority priority,
                                  std::function<void(Action&, Priority)> onInterrupt) {
  while (!queue_.empty() && !queue_.back()->started_) {
    const auto dropped = queue_.back();
    queue_.pop_back();
    dropped->onRemove();
  }
  const auto maker = actions_.find(name);
  if (maker == actions_.end())
    throw engine::Error("cannot found action with name " + name + " in action register table ");
  const std::shared_ptr<Action> action = maker->second(properties);
  action->name_ = name;
  action->manager_ = this;
  action->interruptHook_ = std::move(onInterrupt);
  queue_.push_back(action);
  if (queue_.size() == 1) return startNext();
  const auto current = queue_.front();
  if (std::exchange(current->interrupted_, true)) return;
  if (current->interruptHook_)
    current->interruptHook_(*current, priority);
  else
    current->onInterrupt(priority);
}

void ActionManager::startNext() {
  if (queue_.empty()) {
    currentActionName_.clear();
    return;
  }
  const auto action = queue_.front();
  currentActionName_ = action->name_;
  action->started_ = true;
  Logger("action-" + action->name_, app().log.debugMode).debug("start");
  action->start();
}

void ActionManager::finishAction(Action& action) {
  if (queue_.empty() || queue_.front().get() != &action) throw engine::Error("Can only finish current action");
  action.over();
}

void ActionManager::finish(Action& action) {
  const bool current = !queue_.empty() && queue_.front().get() == &action;
  std::erase_if(queue_, [&](auto& queued) { return queued.get() == &action; });
  if (current) startNext();
}

void ActionManager::clearQueue() {
  currentActionName_.clear();
  while (!queue_.empty()) {
    const auto action = queue_.back();
    queue_.pop_back();
    if (!std::exchange(action->over_, true)) action->onDestroy();
  }
}

}  // namespace lib
