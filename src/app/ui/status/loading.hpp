#pragma once
// The curtain of a scene change: an iris closes over the screen, and the new scene opens it once it is built. It
// belongs to no scene and swallows every touch for as long as it is there.
//
//   Loading::start([] { gotoScene(SceneInfo::gallery()); });
//   Loading::destroy([this] { beginToPlay(); });              // in the new scene

#include <functional>

namespace app {

struct Loading {
  /// Calls back when all is covered. While there is a curtain already, nothing happens and nobody is called.
  static void start(std::function<void()> callback);
  /// Calls back when the curtain is gone; at once when there is none.
  static void destroy(std::function<void()> callback = {});
  static bool stands();
};

}  // namespace app
