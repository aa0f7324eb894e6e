#pragma once
// A control of a page that slides in from beyond an edge of the screen and out again. While it is out it is invisible,
// so it costs no frame time.

#include <memory>

#include "engine/display/object.hpp"
#include "lib/context.hpp"
#include "lib/system/callback.hpp"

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

  engine::DisplayObject* operator->() const { return object_.get(); }

 private:
  void slide(bool in, double time, const lib::Callback<>& onComplete);

  lib::TransitionManager* transMgr_ = nullptr;
  std::shared_ptr<engine::DisplayObject> object_;
  engine::Point initPos_, hidePos_;
  bool shown_ = false;
};

}  // namespace app
