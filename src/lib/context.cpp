#include "lib/context.hpp"

namespace lib {

Context::Context(Context& parent)
    : parentPause_(parent.onPauseChanged([this](bool paused) {
        // A context that was paused before its parent stays so afterwards.
        if (paused ? paused_ : !pausedByParent_) return;
        pausedByParent_ = paused;
        paused ? pause() : resume();
      })),
      parentEnd_(parent.pauseListeners_.listen<Ended>([this](auto&) { end(); })) {
  paused_ = pausedByParent_ = parent.paused_;
}

void Context::pause() {
  timerMgr.pauseAll();
  transMgr.pauseAll();
  if (!std::exchange(paused_, true)) pauseListeners_.dispatch(true);
}

void Context::resume() {
  timerMgr.resumeAll();
  transMgr.resumeAll();
  pausedByParent_ = false;
  if (std::exchange(paused_, false)) pauseListeners_.dispatch(false);
}

engine::Subscription Context::onPauseChanged(std::function<void(bool)> listener) {
  return pauseListeners_.listen<bool>(std::move(listener));
}

void Context::end() {
  resume();
  lifetime_.end();
  signals.clearAll();
  timerMgr.cancelAll();
  transMgr.cancelAll();
  pauseListeners_.dispatch(Ended{});
}

}  // namespace lib
