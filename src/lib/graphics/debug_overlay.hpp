#pragma once
// A line at the top of the screen that shows developers the memory in use, the number of display objects and the frame
// rate. It is refreshed every second.

#include "engine/core/events.hpp"
#include "engine/display/text.hpp"

namespace lib {

class DebugOverlay {
 public:
  DebugOverlay();

 private:
  void refresh();

  std::shared_ptr<engine::Text> text_;
  engine::ScopedSubscription frames_;
  int frameCount_ = 0;    // since the last refresh
  double refreshed_ = 0;  // the frame clock at the last refresh
};

/// Returns the number of all descendants that are not groups.
int getDisplayObjectsNum(const engine::Group&);

}  // namespace lib
