#pragma once
// The one way to keep a callback safe that somebody else stores: wrap it in the `guard` of whatever it uses.
//
//   Loading::destroy(guard([this] { greet(); }));                  // in a scene, a context or a display object
//   button->onEvent = owner.guard([&owner] { owner.sndMgr->tap(); });
//
// The result takes the same arguments as the callback. Once its owner has ended it does nothing, and returns a
// value-initialised result (false, null, 0). Display objects and `lib::Context` have a `guard` of their own; any other
// class gets one by holding a `Lifetime`.

#include <memory>
#include <type_traits>
#include <utility>

namespace engine {

class Lifetime {
 public:
  Lifetime() = default;
  Lifetime(const Lifetime&) = delete;
  Lifetime& operator=(const Lifetime&) = delete;

  /// Returns a callback that calls `call` until this lifetime is ended or destroyed.
  template <class F>
  auto guard(F call) const {
    if (!token_) token_ = std::make_shared<char>();
    return Guarded<F>{token_, std::move(call)};
  }
  /// Silences all callbacks that were guarded so far. Those that are guarded afterwards work again.
  void end() { token_.reset(); }

 private:
  template <class F>
  struct Guarded {
    std::weak_ptr<void> token;
    mutable F call;

    template <class... Args, class Result = std::invoke_result_t<F&, Args...>>
    Result operator()(Args&&... arguments) const {
      if (token.expired()) return Result();
      return call(std::forward<Args>(arguments)...);
    }
  };

  mutable std::shared_ptr<void> token_;
};

}  // namespace engine
