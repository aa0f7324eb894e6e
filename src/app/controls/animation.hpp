#pragma once
// Animations of whole objects: pulses, turns, and ways off the screen and back. Times are in ms.
//
// All but `breath` run without an owner unless they are given a manager, so nothing pauses them. They end when their
// object is removed.

#include <functional>
#include <memory>
#include <vector>

#include "engine/display/object.hpp"
#include "lib/time/transition_manager.hpp"

namespace app::Animation {

using Objects = std::vector<std::shared_ptr<engine::DisplayObject>>;
/// A `count` of repetitions that never ends.
constexpr int forever = -1;

/// Lets the object swell and shrink by `delta` about its present scale, `time` ms each way, until its tweens are
/// cancelled or it is removed. It holds its breath while the screen is left alone. Without a manager the tweens have no
/// owner, so nothing pauses them.
void breath(engine::DisplayObject&, double time, double delta, lib::TransitionManager* = nullptr);
/// Lets the object appear and fade away `count` times, with a short wait before each.
void blink(engine::DisplayObject&, double time, int count = forever, lib::TransitionManager* = nullptr);

/// These turn an object over, as one turns a card, in twice the time. It ends mirrored, at the size `initScale`.
void flipX(engine::DisplayObject&, double initScale, double time, std::function<void()> onComplete = {});
void flipY(engine::DisplayObject&, double initScale, double time, std::function<void()> onComplete = {});

/// These move an object to one place and on to the other, `count` times.
void animationLeftAndRight(engine::DisplayObject&, double time, double x1, double x2, int count = forever,
                           std::function<void()> onComplete = {});
void animationUpAndDown(engine::DisplayObject&, double time, double y1, double y2, int count = forever,
                        std::function<void()> onComplete = {});
/// Moves an object to a place, puts it at `start` and moves it there again, for ever.
void animationRepeatTo(engine::DisplayObject&, double time, engine::Point to, engine::Point start);
/// Moves an object so that the middle of what it shows arrives at a point of the screen, and scales it to `scale`.
void groupTransitionTo(engine::DisplayObject&, engine::Point content, double scale, engine::TweenOptions = {});

// Clearing a screen and filling it again. An object that is out already stays there, and `moveIn` brings only those
// back that were sent out.

/// Puts the objects off the screen at once: upwards, downwards, to the left, to the right, and so on in turn.
void moveOut(const Objects&);
/// Lets the objects slide back to their places.
void moveIn(const Objects&, double time = 300, std::function<void()> onComplete = {});
/// Lets the objects fly off the screen, away from a point of it.
void moveOutComplex(engine::Point centre, const Objects&, double time = 800, std::function<void()> onComplete = {});

}  // namespace app::Animation
