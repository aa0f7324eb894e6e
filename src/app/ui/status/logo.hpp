#pragma once
// The logo that covers the screen, and swallows every touch, until the first scene stands.

#include <functional>

namespace app {

struct Logo {
  static void create();
  /// Is it there, and has nobody asked it to go?
  static bool stands();
  /// It stays for a second more, then fades.
  static void destroy(std::function<void()> onComplete = {});
};

}  // namespace app
