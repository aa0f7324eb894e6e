#pragma once
// The logo that covers the screen, and swallows every touch, until the first scene stands.

#include <functional>

namespace app {

struct Logo {
  static void create();
  /// Returns true from `create` until `destroy` is called.
  static bool stands();
  /// Lets it stay for one more second and fade, and then calls back. Does nothing unless it stands.
  static void destroy(std::function<void()> onComplete = {});
};

}  // namespace app
