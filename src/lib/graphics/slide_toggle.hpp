#pragma once
// Things that slide in and out. Asking twice for the same side does nothing; asking for the other one turns the object
// round where it is. The first request always runs. Each answers whether it started its tween.
//
//   objectTransOut(*toolbar, {.y = screen.b + 200, .transMgr = &transMgr});

#include <functional>
#include <optional>

#include "engine/display/object.hpp"
#include "lib/system/transition_manager.hpp"

namespace lib {

struct Slide {
  double time = 300, delay = 0;
  engine::Easing easing = engine::Easing::linear;
  std::optional<double> x = {}, y = {}, xScale = {}, yScale = {}, alpha = {};
  bool delta = false;                     // the values are relative
  TransitionManager* transMgr = nullptr;  // without one the tween is nobody's
  std::function<void(engine::DisplayObject&)> onComplete = {};
};

bool objectTransIn(engine::DisplayObject&, const Slide&);
bool objectTransOut(engine::DisplayObject&, const Slide&);

}  // namespace lib
