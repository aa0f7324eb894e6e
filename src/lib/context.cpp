#include "lib/context.hpp"

#include "engine/run.hpp"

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

engine::ScopedSubscription Context::eachFrame(std::function<void(double)> call) const {
  auto& run = engine::run();
  return run.events.listen<engine::FrameEvent>(
      guard([this, call = std::move(call), last = run.now](auto& frame) mutable {
        const double passed = frame.time - std::exchange(last, frame.time);
        if (!paused_) call(passed);
      }));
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
