#pragma once
// The callback of a control. It may be empty, and then a call does nothing. Its function may take the arguments or
// none:
//
//   Callback<TouchEvent&> onPress = [this] { sndMgr->tap(); };
//
// An exception in it is reported and ends that call only, so that the control finishes what it was doing.

#include <concepts>
#include <functional>
#include <memory>
#include <utility>

#include "engine/core/calls.hpp"

namespace lib {

template <class... Args>
class Callback {
 public:
  Callback() = default;
  template <class F>
    requires(!std::same_as<F, Callback> && (std::invocable<F&, Args...> || std::invocable<F&>))
  Callback(F listener) {
    if constexpr (requires { listener.target_type(); })  // an empty std::function gives an empty callback
      if (!listener) return;
    if constexpr (std::invocable<F&, Args...>)
      call_ = std::make_shared<Call>(std::move(listener));
    else
      call_ = std::make_shared<Call>([listener = std::move(listener)](Args...) mutable { listener(); });
  }

  explicit operator bool() const { return call_ != nullptr; }
  void operator()(Args... arguments) const {
    const auto call = call_;  // a copy, because the function may replace this callback
    if (call) engine::protect([&] { (*call)(arguments...); });
  }

 private:
  using Call = std::function<void(Args...)>;
  std::shared_ptr<Call> call_;
};

}  // namespace lib
