#pragma once
// A gentle pulse that says "touch me".

#include "engine/display/object.hpp"
#include "lib/time/transition_manager.hpp"

namespace app::Animation {

/// Lets the object swell and shrink by `delta` about its present scale, `time` ms each way, until its tweens are
/// cancelled or it is removed. Without a manager the tweens have no owner, so nothing pauses them.
void breath(engine::DisplayObject&, double time, double delta, lib::TransitionManager* = nullptr);

}  // namespace app::Animation
