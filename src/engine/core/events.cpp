#include "engine/core/events.hpp"

#include <algorithm>

#include "engine/core/calls.hpp"
#include "engine/run.hpp"

namespace engine {

namespace detail {

Listener::Listener() {
  if (Run* run = Run::alive()) ++run->living.listeners;
}

Listener::~Listener() { remove(); }

void Listener::remove() {
  if (Run* run = Run::alive(); run && !removed) --run->living.listeners;
  removed = true;
  // Lets go of what the listener holds, but never under its feet. That may end the listener once more.
  if (!running) std::exchange(call, nullptr);
}

}  // namespace detail

void Subscription::cancel() {
  if (auto listener = listener_.lock()) listener->remove();
  listener_.reset();
}

bool Subscription::active() const {
  auto listener = listener_.lock();
  return listener && !listener->removed;
}

Events::Kind* Events::find(std::type_index type) const {
  for (auto& kind : kinds_)
    if (kind->type == type) return kind.get();
  return nullptr;
}

Subscription Events::add(std::type_index type, std::function<bool(void*)> call) {
  Kind* kind = find(type);
  if (!kind) kind = kinds_.emplace_back(std::make_unique<Kind>(type)).get();
  kind->sweep();
  auto& listener = kind->listeners.emplace_back(std::make_shared<detail::Listener>());
  listener->call = std::move(call);
  return Subscription(listener);
}

bool Events::send(std::type_index type, void* event, bool untilTrue) {
  Kind* kind = find(type);
  if (!kind) return false;
  bool taken = false;
  ++kind->running;
  const size_t count = kind->listeners.size();  // those that come meanwhile hear the next event
  for (size_t i = 0; i < count && !(taken && untilTrue); ++i) {
    detail::Listener* listener = kind->listeners[i].get();
    if (listener->removed) continue;
    ++listener->running;
    protect([&] { taken = listener->call(event); });
    --listener->running;
    if (listener->removed) listener->remove();
  }
  --kind->running;
  kind->sweep();
  return taken && untilTrue;
}

void Events::Kind::sweep() {
  if (!running) std::erase_if(listeners, [](auto& listener) { return listener->removed; });
}

bool Events::has(std::type_index type) const {
  const Kind* kind = find(type);
  return kind && std::any_of(kind->listeners.begin(), kind->listeners.end(), [](auto& l) { return !l->removed; });
}

void Events::clear(std::type_index type) {
  if (Kind* kind = find(type)) kind->clear();
}

void Events::clear() {
  for (auto& kind : kinds_) kind->clear();
}

void Events::clearAllBut(std::type_index type) {
  for (auto& kind : kinds_)
    if (kind->type != type) kind->clear();
}

void Events::Kind::clear() {
  for (auto& listener : Listeners(listeners)) listener->remove();  // what they let go of may add others
  sweep();
}

int Events::count() const {
  int count = 0;
  for (auto& kind : kinds_)
    count += std::count_if(kind->listeners.begin(), kind->listeners.end(), [](auto& l) { return !l->removed; });
  return count;
}

}  // namespace engine
