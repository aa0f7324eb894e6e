#pragma once
// States, and the events that lead from one to another.
//
//   StateMachine<State, Event> page{State::closed, {{Event::show, {State::closed}, State::open, [this] { slideIn(); }},
//                                                   {Event::hide, {}, State::closed}}};
//   page.fire(Event::show);

#include <algorithm>
#include <functional>
#include <utility>
#include <vector>

namespace lib {

template <class State, class Event>
class StateMachine {
 public:
  struct Rule {
    Rule(Event event, std::vector<State> from, State to, std::function<void()> handler = nullptr)
        : event(event), from(std::move(from)), to(to), handler(std::move(handler)) {}
    Event event;
    std::vector<State> from;  // none: from any
    State to;
    std::function<void()> handler;  // runs in the new state, and may fire again
  };

  StateMachine(State first, std::vector<Rule> rules) : current_(first), rules_(std::move(rules)) {}

  State current() const { return current_; }
  bool can(Event event) const { return find(event); }

  /// An event that the present state does not allow changes nothing and answers false.
  bool fire(Event event) {
    const Rule* rule = find(event);
    if (!rule) return false;
    current_ = rule->to;
    if (rule->handler) rule->handler();
    return true;
  }

 private:
  const Rule* find(Event event) const {
    for (const Rule& rule : rules_)
      if (rule.event == event && (rule.from.empty() || std::ranges::count(rule.from, current_))) return &rule;
    return nullptr;
  }

  State current_;
  std::vector<Rule> rules_;
};

}  // namespace lib
