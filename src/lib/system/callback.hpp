#pragma once
// What a control calls back. It may be empty, and it may take the arguments or none:
//
//   Callback<TouchEvent&> onPress = [this] { sndMgr->tap(); };
//
// A failure in it is reported and ends that call only, so that the control finishes what it was doing.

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
  requires(!std::same_as<F, Callback> && (std::invocable<F&, Args...> || std::invocable<F&>)) Callback(F listener) {
    if constexpr (requires { listener.target_type(); })  // a std::function
      if (!listener) return;
    if constexpr (std::invocable<F&, Args...>)
      call_ = std::make_shared<Call>(std::move(listener));
    else
      call_ = std::make_shared<Call>([listener = std::move(listener)](Args...) mutable { listener(); });
  }

  explicit operator bool() const { return call_ != nullptr; }
  void operator()(Args... arguments) const {
    if (const auto call = call_) engine::protect([&] { (*call)(arguments...); });  // held: it may replace itself
  }

 private:
  using Call = std::function<void(Args...)>;
  std::shared_ptr<Call> call_;
};

}  // namespace lib
