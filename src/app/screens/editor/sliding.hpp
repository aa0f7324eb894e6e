#pragma once
// A control of a page that slides in from beyond an edge of the screen and out again. While it is out it is invisible,
// so it costs no frame time. It adds the two positions and the hiding to `lib::objectTransIn` and `objectTransOut`.

#include <memory>

#include "engine/display/object.hpp"
#include "lib/context.hpp"
#include "lib/core/callback.hpp"
#include "lib/time/slide_toggle.hpp"

namespace app {

class Sliding {
 public:
  /// The duration of a slide in ms, unless another one is given.
  static constexpr double slideTime = 300;

  Sliding() = default;
  /// The object's present position is its shown one; `wayOut` leads from there to the hidden one, where it starts.
  Sliding(lib::Context&, std::shared_ptr<engine::DisplayObject>, engine::Point wayOut);

  /// A slide to the other side turns the object round where it is and drops the earlier slide's callback. A request for
  /// the side that it is on, or on its way to, only calls `onComplete` at once.
  void show(double time = slideTime, const lib::Callback<>& onComplete = {});
  void hide(double time = slideTime, const lib::Callback<>& onComplete = {});
  void setShown(bool);
  /// Whether it is in, or on its way in.
  bool isShown() const { return shown_; }

  engine::DisplayObject* operator->() const { return object_.get(); }

 private:
  lib::Slide slideTo(engine::Point, double time, const lib::Callback<>& onComplete) const;

  lib::TransitionManager* transMgr_ = nullptr;
  std::shared_ptr<engine::DisplayObject> object_;
  engine::Point initPos_, hidePos_;
  bool shown_ = false;
};

}  // namespace app
