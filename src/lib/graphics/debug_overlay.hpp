#pragma once
// What the app tells its developers. A line at the top of the screen shows the memory in use, the number of display
// objects and the frame rate, and is refreshed every second. The log names each object of a class of our own that is
// removed, such as "class Snow removeSelf", so that one which stays behind is missed.

#include "engine/core/events.hpp"
#include "engine/display/text.hpp"

namespace lib {

class DebugOverlay {
 public:
  DebugOverlay();

 private:
  void refresh();

  std::shared_ptr<engine::Text> text_;
  engine::ScopedSubscription frames_, removals_;
  int frameCount_ = 0;    // since the last refresh
  double refreshed_ = 0;  // the frame clock at the last refresh
};

/// Returns a text such as "system:12345KB texture:67.890MB".
std::string getMemoryUsage();
/// Writes a large red line at the bottom left, in place of the last one. Does nothing unless the app's log is in debug
/// mode.
void debugOnScreen(const std::string& message);
/// Shows the number of fingers on the screen, at the top right, until the returned text is removed.
std::shared_ptr<engine::Text> showTouches();
/// Returns the number of all descendants that are not groups.
int getDisplayObjectsNum(const engine::Group&);

}  // namespace lib
