#pragma once
// Signals that are told apart by name. They serve where the name comes from a document, or where sender and listener
// don't know each other. Otherwise an event with a type of its own is better; see `engine::Events`.
//
//   signals.listen("game_pause", [this] { stop(); });
//   signals.listen<Hit>("hit", [this](Hit& hit) { ... });
//   signals.emit("hit", hit);
//
// Listeners are called in the order in which they were added. They may listen, cancel, clear and emit during an emit.
// An exception in a listener ends the emit and reaches the caller of `emit`.

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <typeinfo>
#include <vector>

#include "engine/core/events.hpp"

namespace lib {

class Signals {
 public:
  /// Adds a listener that ignores the signal's value.
  engine::Subscription listen(const std::string& name, std::function<void()> listener);
  /// Adds a listener that takes the signal's value as a `T&`. Emitting another type, or no value, then throws.
  template <class T, class F>
  engine::Subscription listen(const std::string& name, F listener) {
    return add(name, [listener = std::move(listener)](void* signal) mutable {
      auto& carried = *static_cast<Carried*>(signal);
      if (!carried.type || *carried.type != typeid(T)) wrongType();
      listener(*static_cast<T*>(carried.value));
      return false;
    });
  }
  /// These add a listener that is called for the next emit only.
  engine::Subscription listenOnce(const std::string& name, std::function<void()> listener);
  template <class T, class F>
  engine::Subscription listenOnce(const std::string& name, F listener) {
    auto self = std::make_shared<engine::Subscription>();
    *self = listen<T>(name, [self, listener = std::move(listener)](T& value) mutable {
      self->cancel();
      listener(value);
    });
    return *self;
  }

  void emit(const std::string& name) { send(name, {}); }
  template <class T>
  void emit(const std::string& name, T&& value) {
    send(name, {&typeid(T), const_cast<void*>(static_cast<const void*>(&value))});
  }

  // These act on all signals whose names contain a match of the pattern. "^" and "$" tie it to an end of the name.
  void emit_pattern(const std::string& pattern) {
    for (const std::string& name : matching(pattern)) emit(name);
  }
  template <class T>
  void emit_pattern(const std::string& pattern, T&& value) {
    for (const std::string& name : matching(pattern)) emit(name, value);
  }
  void clear_pattern(const std::string& pattern) {
    for (const std::string& name : matching(pattern)) clear(name);
  }

  /// Tells whether anybody listens to the signal.
  bool has(const std::string& name) const;
  /// These remove the listeners of one signal, or of all. An emit that is running still reaches all its listeners.
  void clear(const std::string& name);
  void clearAll();

 private:
  struct Carried {
    const std::type_info* type = nullptr;
    void* value = nullptr;
  };
  using Listeners = std::vector<std::shared_ptr<engine::detail::Listener>>;

  engine::Subscription add(const std::string& name, std::function<bool(void*)>);
  void send(const std::string& name, Carried);
  std::vector<std::string> matching(const std::string& pattern) const;
  [[noreturn]] static void wrongType();

  std::map<std::string, std::shared_ptr<Listeners>, std::less<>> names_;
};

}  // namespace lib
