#pragma once
// The curtain of a scene change: an iris closes over the screen, and the new scene opens it once it is built. It
// belongs to no scene and swallows every touch for as long as it is there.
//
//   Loading::start([] { gotoScene(SceneInfo::gallery()); });
//   Loading::destroy(guard([this] { beginToPlay(); }));       // in the new scene

#include <functional>

namespace app {

struct SceneInfo;

struct Loading {
  /// Paints the curtain's picture and keeps it, which takes longer than a frame: call it while nothing moves. Without
  /// this, every curtain paints its own.
  static void prepare();
  /// Closes the curtain and calls back 500 ms later, when the screen is covered. If the callback throws, the error is
  /// reported and the home screen is entered. If a curtain is already there, the callback is never called.
  static void start(std::function<void()> callback);
  /// Closes the curtain and changes to the screen behind it.
  static void leaveFor(const SceneInfo&);
  /// Opens the curtain in 400 ms and calls back when it is gone, or at once if there is none.
  static void destroy(std::function<void()> callback = {});
  /// Tells whether the curtain is there: closing, closed or opening.
  static bool stands();
};

}  // namespace app
