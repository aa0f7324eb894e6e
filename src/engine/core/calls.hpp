#pragma once
// Every listener and callback is called through here: a failure in one ends that call only, what it did before stays,
// and it is reported once.

#include <stdexcept>
#include <string>

namespace engine {

/// A misuse. Remembers where it happened.
class Error : public std::runtime_error {
 public:
  explicit Error(const std::string& message);
  const std::string& stack() const { return stack_; }

 private:
  std::string stack_;
};

struct UnhandledError {
  std::string message, stack;
};

/// Reports the exception in flight to the console and to the run's `UnhandledError` listeners.
void reportError() noexcept;

/// Runs `call`; answers false and reports when it throws.
template <class F>
bool protect(F&& call) noexcept {
  try {
    call();
    return true;
  } catch (...) {
    reportError();
    return false;
  }
}

}  // namespace engine
