#pragma once
// Touch behaviours on display objects, at most one of each kind on an object. They go with it.
//
//   Component::add<Button>(*star, {.onRelease = [this] { twinkle(); }});
//   Component::disable("button", *star);
//
// The kinds lie in `component/`. Each has a `name`, a struct `Options` and a constructor from target and options.

#include <memory>
#include <string_view>
#include <utility>

#include "engine/display/object.hpp"
#include "engine/touch/touch.hpp"

namespace lib {

class Component : public std::enable_shared_from_this<Component> {
 public:
  /// Makes and enables it. One that is there already stays as it is, whatever the options.
  template <class T>
  static T& add(engine::DisplayObject& target, typename T::Options options = {}) {
    if (T* present = get<T>(target)) return *present;
    return static_cast<T&>(keep(T::name, std::make_shared<T>(target, std::move(options))));
  }
  /// With the usual options. Throws for a name that no kind has.
  static Component& add(std::string_view name, engine::DisplayObject& target);

  /// Nothing when the object has none.
  template <class T>
  static T* get(const engine::DisplayObject& target) {
    return static_cast<T*>(get(T::name, target));
  }
  static Component* get(std::string_view name, const engine::DisplayObject& target);

  // These do nothing to an object without such a component.
  static void enable(std::string_view name, engine::DisplayObject& target);
  static void disable(std::string_view name, engine::DisplayObject& target);
  static void remove(std::string_view name, engine::DisplayObject& target);
  static void removeAll(engine::DisplayObject& target);

  virtual ~Component() = default;
  engine::DisplayObject& target() const { return target_; }

  /// Listens, and never twice.
  virtual void enable() { listening_ = listenTo(target_); }
  virtual void disable() { listening_.cancel(); }
  /// Answers whether the event is used up. Call it with a `began` event to hand over a finger that is down already.
  virtual bool touch(engine::TouchEvent&) = 0;
  /// Ends what a finger is doing, as if its touch were cancelled.
  virtual void cancel();

 protected:
  explicit Component(engine::DisplayObject& target) : target_(target) {}
  /// Brings an object's touches to `touch`. A callback may remove the component meanwhile.
  engine::Subscription listenTo(engine::DisplayObject&);

  engine::ScopedSubscription listening_;

 private:
  static Component& keep(std::string_view name, std::shared_ptr<Component>);

  engine::DisplayObject& target_;
};

}  // namespace lib
