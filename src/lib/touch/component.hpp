#pragma once
// Components give touch behaviour to any display object, their target. A target has at most one of each kind, and they
// are removed with it.
//
//   Component::add<Button>(*star, {.onRelease = [this] { twinkle(); }});
//   Component::disable("button", *star);
//
// Most kinds are in this folder, each with a header of its own. A kind has a `name`, a struct `Options`, and a
// constructor that takes a target and options.

#include <memory>
#include <string_view>
#include <utility>

#include "engine/display/object.hpp"
#include "engine/touch/touch.hpp"

namespace lib {

class Component : public std::enable_shared_from_this<Component> {
 public:
  /// Adds a component and enables it. If the target has one of that kind already, it returns that and ignores the
  /// options.
  template <class T>
  static T& add(engine::DisplayObject& target, typename T::Options options = {}) {
    if (T* present = get<T>(target)) return *present;
    return static_cast<T&>(keep(T::name, std::make_shared<T>(target, std::move(options))));
  }
  /// Adds a component with its default options. Throws for an unknown name.
  static Component& add(std::string_view name, engine::DisplayObject& target);

  /// These return null if the target has no such component.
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

  /// Begins to listen to touches. A second call does not add a second listener.
  virtual void enable() { listening_ = listenTo(target_); }
  virtual void disable() { listening_.cancel(); }
  bool enabled() const { return listening_.active(); }
  /// Handles a touch, and returns true if objects below must not get it. To hand the component a finger that is down
  /// already, call this with a `began` event.
  virtual bool touch(engine::TouchEvent&) = 0;
  /// Ends what the fingers are doing, as if their touches were cancelled.
  virtual void cancel();

 protected:
  explicit Component(engine::DisplayObject& target) : target_(target) {}
  /// Passes an object's touches to `touch`. The component stays in memory during the call, even if a callback removes
  /// it.
  engine::Subscription listenTo(engine::DisplayObject&);

  engine::ScopedSubscription listening_;

 private:
  static Component& keep(std::string_view name, std::shared_ptr<Component>);

  engine::DisplayObject& target_;
};

}  // namespace lib
