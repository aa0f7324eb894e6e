#pragma once
// Values that are found by their type. There is one of each type, and it is made at first use:
//
//   struct Handling { double restScale = 1; };      // in the source that uses it, and nowhere else
//   piece.data<Handling>().restScale = 2;
//
// Two modules that chose the same type would overwrite each other's value. So only a type that a module has made for
// this compiles, and no number, standard container, pointer or subscription.

#include <memory>
#include <type_traits>
#include <typeindex>
#include <utility>
#include <vector>

#include "engine/core/events.hpp"

namespace engine {

namespace detail {
// Types that anybody may use.
template <class T>
constexpr bool isCommon = !std::is_class_v<T> && !std::is_enum_v<T>;
template <template <class...> class Template, class... Arguments>
constexpr bool isCommon<Template<Arguments...>> = true;
template <>
inline constexpr bool isCommon<Subscription> = true;
template <>
inline constexpr bool isCommon<ScopedSubscription> = true;
}  // namespace detail

template <class T>
concept OwnType = !detail::isCommon<T>;

class TypedData {
 public:
  /// Returns the value of type T, default-constructing it at first use. It stays where it is in memory.
  template <OwnType T>
  T& get() {
    if (T* value = find<T>()) return *value;
    const auto value = std::make_shared<T>();
    values_.emplace_back(typeid(T), value);
    return *value;
  }
  /// Returns the value of type T, or null if `get` has not made it yet.
  template <OwnType T>
  T* find() const {
    for (const auto& [type, value] : values_)
      if (type == typeid(T)) return static_cast<T*>(value.get());
    return nullptr;
  }
  /// Destroys the values in the reverse order of their creation. Each is out of the list before its destructor runs.
  void clear() {
    while (!values_.empty()) {
      const auto last = std::move(values_.back().second);
      values_.pop_back();
    }
  }

 private:
  std::vector<std::pair<std::type_index, std::shared_ptr<void>>> values_;
};

}  // namespace engine
