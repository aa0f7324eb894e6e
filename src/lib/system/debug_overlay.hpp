#pragma once
// Memory, display objects and frames a second at the top of the screen, refreshed every second. For developers.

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
  int frameCount_ = 0;
  double refreshed_ = 0;
};

/// Of a whole subtree; groups don't count.
int getDisplayObjectsNum(const engine::Group&);

}  // namespace lib
