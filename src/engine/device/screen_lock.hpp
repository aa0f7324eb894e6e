#pragma once
// Sends the app into the background while the desktop has locked the screen. Otherwise its music would play on behind
// the lock screen, all night if nobody comes back.

#include <memory>

struct DBusConnection;

namespace engine {

class ScreenLock {
 public:
  ScreenLock();
  /// Passes on what the desktop has told since the last call. It never waits, so the loop calls it before each frame.
  void step();
  bool isLocked() const { return locked_; }

 private:
  const std::shared_ptr<DBusConnection> bus_;
  bool locked_ = false;
};

}  // namespace engine
