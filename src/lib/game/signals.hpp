#pragma once
// Signals by name, for those who meet on a text: a document, or several owners that don't know each other. Where both
// ends are known, an event of its own type serves better.
//
//   signals.listen("game_pause", [this] { stop(); });
//   signals.listen<Hit>("hit", [this](Hit& hit) { ... });
//   signals.emit("hit", hit);
//
// Listeners are called in the order in which they came. They may listen, cancel, clear and emit themselves. One that
// fails ends the emit, and the failure reaches whoever emits.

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
  /// Takes nothing, whatever the signal carries.
  engine::Subscription listen(const std::string& name, std::function<void()> listener);
  /// Takes what the signal carries.
  template <class T, class F>
  engine::Subscription listen(const std::string& name, F listener) {
    return add(name, [listener = std::move(listener)](void* signal) mutable {
      auto& carried = *static_cast<Carried*>(signal);
      if (!carried.type || *carried.type != typeid(T)) wrongType();
      listener(*static_cast<T*>(carried.value));
      return false;
    });
  }
  /// For the next emit only.
  engine::Subscription listenOnce(const std::string& name, std::function<void()> listener);

  void emit(const std::string& name) { send(name, {}); }
  template <class T>
  void emit(const std::string& name, T&& value) {
    send(name, {&typeid(T), const_cast<void*>(static_cast<const void*>(&value))});
  }

  bool has(const std::string& name) const;
  /// An emit that is running still reaches all its listeners.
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
  [[noreturn]] static void wrongType();

  std::map<std::string, std::shared_ptr<Listeners>, std::less<>> names_;
};

}  // namespace lib
