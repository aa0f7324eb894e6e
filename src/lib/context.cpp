#include "lib/context.hpp"

namespace lib {

void Context::pause() {
  paused_ = true;
  timerMgr.pauseAll();
  transMgr.pauseAll();
}

void Context::resume() {
  paused_ = false;
  timerMgr.resumeAll();
  transMgr.resumeAll();
}

void Context::end() {
  resume();
  lifetime_.end();
  signals.clearAll();
  timerMgr.cancelAll();
  transMgr.cancelAll();
}

}  // namespace lib
