#pragma once
// Slides an object in and out, such as a toolbar. The object remembers its side: asking twice for the same one does
// nothing, and asking for the other one turns it back from where it is. The first request always runs.
//
//   objectTransOut(*toolbar, {.y = screen.b + 200, .transMgr = &transMgr});

#include <functional>
#include <optional>

#include "engine/display/object.hpp"
#include "lib/time/transition_manager.hpp"

namespace lib {

/// Where the object goes, in its parent's coordinates, and how. Times are in ms.
struct Slide {
  double time = 300, delay = 0;
  engine::Easing easing = engine::Easing::linear;
  std::optional<double> x = {}, y = {}, xScale = {}, yScale = {}, rotation = {}, alpha = {}, width = {}, height = {};
  bool delta = false;                     // the values are relative
  TransitionManager* transMgr = nullptr;  // with null, no context pauses or ends the tween
  std::function<void(engine::DisplayObject&)> onComplete = {};
};

/// These two return whether they have started a tween.
bool objectTransIn(engine::DisplayObject&, const Slide&);
bool objectTransOut(engine::DisplayObject&, const Slide&);

}  // namespace lib
