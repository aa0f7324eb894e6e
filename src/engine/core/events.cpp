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
  // Frees what the callback has captured, unless it is running. Destructors of the captures may call this again.
  if (!running) std::exchange(call, nullptr);
}

bool Listener::invoke(void* event) {
  if (removed) return false;
  struct Running {
    Listener& listener;
    ~Running() {
      --listener.running;
      if (listener.removed) listener.remove();
    }
  } whileRunning{*this};
  ++running;
  return call(event);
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

std::shared_ptr<Events::Kind> Events::find(std::type_index type) const {
  for (auto& kind : kinds_)
    if (kind->type == type) return kind;
  return nullptr;
}

Subscription Events::add(std::type_index type, std::function<bool(void*)> call) {
  auto kind = find(type);
  if (!kind) kind = kinds_.emplace_back(std::make_shared<Kind>(type));
  kind->sweep();
  auto& listener = kind->listeners.emplace_back(std::make_shared<detail::Listener>());
  listener->call = std::move(call);
  return Subscription(listener);
}

bool Events::send(std::type_index type, void* event, bool untilTrue) {
  const auto kind = find(type);
  if (!kind) return false;
  bool taken = false;
  ++kind->running;
  const size_t count = kind->listeners.size();  // listeners that are added meanwhile get only the next event
  for (size_t i = 0; i < count && !(taken && untilTrue); ++i)
    protect([&] { taken = kind->listeners[i]->invoke(event); });
  --kind->running;
  kind->sweep();
  return taken && untilTrue;
}

void Events::Kind::sweep() {
  if (!running) std::erase_if(listeners, [](auto& listener) { return listener->removed; });
}

bool Events::has(std::type_index type) const {
  const auto kind = find(type);
  return kind && std::any_of(kind->listeners.begin(), kind->listeners.end(), [](auto& l) { return !l->removed; });
}

void Events::clear(std::type_index type) {
  if (const auto kind = find(type)) kind->clear();
}

void Events::clear() {
  for (auto& kind : kinds_) kind->clear();
}

void Events::clearAllBut(std::type_index type) {
  for (auto& kind : kinds_)
    if (kind->type != type) kind->clear();
}

void Events::Kind::clear() {
  // Iterates over a copy, because destructors of a listener's captures may add other listeners.
  for (auto& listener : Listeners(listeners)) listener->remove();
  sweep();
}

int Events::count() const {
  int count = 0;
  for (auto& kind : kinds_)
    count += std::count_if(kind->listeners.begin(), kind->listeners.end(), [](auto& l) { return !l->removed; });
  return count;
}

}  // namespace engine
