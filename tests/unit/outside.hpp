#pragma once
// For tests of what happens outside the loop: settings from the environment, the console, and the work of other
// threads.

#include <chrono>
#include <cstdlib>
#include <functional>
#include <iostream>
#include <optional>
#include <sstream>
#include <string>
#include <thread>

/// Catches what the app writes to std::cout for as long as it lives.
class Console {
 public:
  Console() = default;
  Console(const Console&) = delete;
  ~Console() { std::cout.rdbuf(before_); }
  std::string text() const { return text_.str(); }

 private:
  std::ostringstream text_;
  std::streambuf* const before_ = std::cout.rdbuf(text_.rdbuf());
};

/// Sets an environment variable for as long as it lives.
class Setting {
 public:
  Setting(const char* name, const std::string& value) : name_(name) {
    if (const char* before = std::getenv(name)) before_ = before;
    set(value);
  }
  Setting(const Setting&) = delete;
  ~Setting() {
    if (before_)
      set(*before_);
    else
      unsetenv(name_);
  }
  void set(const std::string& value) { setenv(name_, value.c_str(), 1); }

 private:
  const char* name_;
  std::optional<std::string> before_;
};

/// Asks again and again until the answer is true. Returns false after a time that even a busy machine does not need.
[[nodiscard]] inline bool eventually(const std::function<bool()>& done) {
  using namespace std::chrono;
  for (const auto end = steady_clock::now() + 90s; steady_clock::now() < end; std::this_thread::sleep_for(5ms))
    if (done()) return true;
  return false;
}
