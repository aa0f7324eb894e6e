#include "lib/context.hpp"

namespace lib {

void Context::pause() {
  timerMgr.pauseAll();
  transMgr.pauseAll();
  if (!std::exchange(paused_, true)) pauseListeners_.dispatch(true);
}

void Context::resume() {
  timerMgr.resumeAll();
  transMgr.resumeAll();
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
}

}  // namespace lib
