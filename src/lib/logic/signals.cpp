#include "lib/logic/signals.hpp"

#include <algorithm>
#include <regex>

#include "engine/core/calls.hpp"

namespace lib {

engine::Subscription Signals::listen(const std::string& name, std::function<void()> listener) {
  return add(name, [listener = std::move(listener)](void*) {
    listener();
    return false;
  });
}

engine::Subscription Signals::listenOnce(const std::string& name, std::function<void()> listener) {
  auto self = std::make_shared<engine::Subscription>();
  *self = listen(name, [self, listener = std::move(listener)] {
    self->cancel();
    listener();
  });
  return *self;
}

engine::Subscription Signals::add(const std::string& name, std::function<bool(void*)> call) {
  auto& listeners = names_[name];
  // The list is replaced and never changed, because a running emit may be iterating over it.
  auto next = std::make_shared<Listeners>();
  if (listeners)
    std::copy_if(listeners->begin(), listeners->end(), std::back_inserter(*next), [](auto& l) { return !l->removed; });
  next->emplace_back(std::make_shared<engine::detail::Listener>())->call = std::move(call);
  listeners = next;
  return engine::Subscription(next->back());
}

void Signals::send(const std::string& name, Carried carried) {
  const auto found = names_.find(name);
  if (found == names_.end()) return;
  const auto listeners = found->second;
  for (auto& listener : *listeners) listener->invoke(&carried);
}

std::vector<std::string> Signals::matching(const std::string& pattern) const {
  const std::regex expression(pattern);
  std::vector<std::string> names;
  for (const auto& [name, listeners] : names_)
    if (std::regex_search(name, expression)) names.push_back(name);
  return names;
}

bool Signals::has(const std::string& name) const {
  const auto found = names_.find(name);
  return found != names_.end() &&
         std::any_of(found->second->begin(), found->second->end(), [](auto& l) { return !l->removed; });
}

void Signals::clear(const std::string& name) { names_.erase(name); }

void Signals::clearAll() { names_.clear(); }

void Signals::wrongType() { throw engine::Error("The signal carries something else"); }

}  // namespace lib
