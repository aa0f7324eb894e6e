#pragma once
// Events are plain structs, told apart by their type:
//
//   struct Painted { Point where; };
//   auto subscription = events.listen<Painted>([](Painted& e) { ... });
//   events.dispatch(painted);
//
// Listeners run in the order in which they were added. They may add and remove listeners, also themselves, during a
// dispatch: a removed one is not called any more, and an added one first gets the next event. They may also destroy
// the `Events`, and then no other one is called. An exception in a listener is reported, and the others still run.

#include <functional>
#include <memory>
#include <type_traits>
#include <typeindex>
#include <utility>
#include <vector>

namespace engine {

namespace detail {
struct Listener {
  Listener();
  ~Listener();
  /// Calls the listener and returns its result. A removed listener is not called and returns false.
  bool invoke(void* event);
  void remove();

  std::function<bool(void*)> call;
  int running = 0;  // the number of calls in progress
  bool removed = false;
};
}  // namespace detail

/// A handle that cancels a listener; copies refer to the same listener. Destroying it cancels nothing. For that, keep
/// it in a `ScopedSubscription`; otherwise the listener lasts as long as the object that it listens to.
class Subscription {
 public:
  Subscription() = default;
  explicit Subscription(std::weak_ptr<detail::Listener> listener) : listener_(std::move(listener)) {}
  void cancel();
  bool active() const;

 private:
  std::weak_ptr<detail::Listener> listener_;
};

/// A subscription that is cancelled when it is destroyed or assigned to.
class ScopedSubscription {
 public:
  ScopedSubscription() = default;
  ScopedSubscription(Subscription subscription) : subscription_(std::move(subscription)) {}
  ScopedSubscription(ScopedSubscription&& other) noexcept : subscription_(std::exchange(other.subscription_, {})) {}
  ScopedSubscription& operator=(ScopedSubscription&& other) noexcept {
    cancel();
    subscription_ = std::exchange(other.subscription_, {});
    return *this;
  }
  ~ScopedSubscription() { cancel(); }
  void cancel() { subscription_.cancel(); }
  bool active() const { return subscription_.active(); }

 private:
  Subscription subscription_;
};

class Events {
 public:
  Events() = default;
  Events(const Events&) = delete;
  ~Events() { clear(); }

  /// Adds a listener that takes an `E&`. It may return a bool, which only `offer` looks at.
  template <class E, class F>
  Subscription listen(F listener) {
    return add(typeid(E), [listener = std::move(listener)](void* event) mutable -> bool {
      if constexpr (std::is_same_v<std::invoke_result_t<F&, E&>, bool>) {
        return listener(*static_cast<E*>(event));
      } else {
        listener(*static_cast<E*>(event));
        return false;
      }
    });
  }

  /// Calls every listener of the event's type.
  template <class E>
  void dispatch(E&& event) {
    send(typeid(E), &event, false);
  }

  /// Calls the listeners in turn until one returns true. Returns whether one did.
  template <class E>
  bool offer(E& event) {
    return send(typeid(E), &event, true);
  }

  /// Tells whether anybody listens to events of type E.
  template <class E>
  bool has() const {
    return has(typeid(E));
  }
  /// These remove the listeners of one type, of all types, or of all types but one.
  template <class E>
  void clear() {
    clear(typeid(E));
  }
  void clear();
  template <class E>
  void clearAllBut() {
    clearAllBut(typeid(E));
  }
  /// Returns the number of listeners of all types.
  int count() const;

 private:
  using Listeners = std::vector<std::shared_ptr<detail::Listener>>;
  /// The listeners of one event type.
  struct Kind {
    explicit Kind(std::type_index t) : type(t) {}
    std::type_index type;
    Listeners listeners;
    int running = 0;  // the number of dispatches in progress
    /// Erases removed listeners from the list, unless a dispatch is iterating over it.
    void sweep();
    void clear();
  };

  std::shared_ptr<Kind> find(std::type_index) const;
  Subscription add(std::type_index, std::function<bool(void*)>);
  bool send(std::type_index, void* event, bool untilTrue);
  bool has(std::type_index) const;
  void clear(std::type_index);
  void clearAllBut(std::type_index);

  std::vector<std::shared_ptr<Kind>> kinds_;  // shared with the running dispatches, which may outlive the `Events`
};

}  // namespace engine
