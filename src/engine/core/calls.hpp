#pragma once
// Error containment. Every listener and callback is called through `protect`, so an exception ends that one call only.
// What the call did before stays done, and the error is reported once.

#include <stdexcept>
#include <string>

namespace engine {

/// The exception for a programming error, such as a wrong argument. It records the call stack where it was made.
class Error : public std::runtime_error {
 public:
  explicit Error(const std::string& message);
  const std::string& stack() const { return stack_; }

 private:
  std::string stack_;
};

/// Returns the name of a type or function as it is written in the sources, such as "lib::Snow", from the compiler's own
/// name for it. Any other text is returned as it is.
std::string readableName(const std::string& symbol);

/// Sent to the run's events for every exception that `protect` catches.
struct UnhandledError {
  std::string message, stack;
};

/// Reports the current exception to the console and to the run's `UnhandledError` listeners. Call it in a catch block.
void reportError() noexcept;

/// Runs `call`. If it throws, reports the error and returns false.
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
