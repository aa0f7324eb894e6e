#pragma once
// Events are plain structs, told apart by their type:
//
//   struct Painted { Point where; };
//   auto subscription = events.listen<Painted>([](Painted& e) { ... });
//   events.dispatch(painted);
//
// Listeners run in the order in which they came. They may add and remove listeners, also themselves, while an event
// runs: one taken off is not called any more, an added one first hears the next event.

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
  std::function<bool(void*)> call;
  int running = 0;
  bool removed = false;
  void remove();
};
}  // namespace detail

/// Ends a listener when asked to. Copies speak of the same listener. It does not end it when it goes: keep it in a
/// `ScopedSubscription` for that, or leave it to the end of the object that is listened to.
class Subscription {
 public:
  Subscription() = default;
  explicit Subscription(std::weak_ptr<detail::Listener> listener) : listener_(std::move(listener)) {}
  void cancel();
  bool active() const;

 private:
  std::weak_ptr<detail::Listener> listener_;
};

/// A subscription that ends with its owner.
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
  /// A listener may answer bool; only `offer` looks at the answer.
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

  /// Tells every listener.
  template <class E>
  void dispatch(E&& event) {
    send(typeid(E), &event, false);
  }

  /// Asks the listeners in turn until one answers true.
  template <class E>
  bool offer(E& event) {
    return send(typeid(E), &event, true);
  }

  template <class E>
  bool has() const {
    return has(typeid(E));
  }
  template <class E>
  void clear() {
    clear(typeid(E));
  }
  void clear();
  template <class E>
  void clearAllBut() {
    clearAllBut(typeid(E));
  }
  /// Living listeners of all kinds.
  int count() const;

 private:
  using Listeners = std::vector<std::shared_ptr<detail::Listener>>;
  struct Kind {
    explicit Kind(std::type_index t) : type(t) {}
    std::type_index type;
    Listeners listeners;
    int running = 0;
    void sweep();
    void clear();
  };

  Kind* find(std::type_index) const;
  Subscription add(std::type_index, std::function<bool(void*)>);
  bool send(std::type_index, void* event, bool untilTrue);
  bool has(std::type_index) const;
  void clear(std::type_index);
  void clearAllBut(std::type_index);

  std::vector<std::unique_ptr<Kind>> kinds_;
};

}  // namespace engine
