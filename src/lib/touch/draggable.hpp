#pragma once
// Moves its target with the latest finger that came down on it.
//
//   Component::add<Draggable>(*scissors, {.onMoved = [this](DragEvent& drag) { cutTo(drag.point()); }});

#include <functional>

#include "lib/core/callback.hpp"
#include "lib/touch/component.hpp"
#include "lib/touch/touch_manager.hpp"

namespace lib {

struct DragEvent : engine::TouchEvent {
  /// In `onMoved`, the finger's move since the last event, in the coordinates of the target's parent.
  double dx = 0, dy = 0;
};

class Draggable : public Component {
 public:
  static constexpr std::string_view name = "draggable";
  struct Options {
    Callback<DragEvent&> onBegan = {}, onMoved = {}, onEnded = {}, onCancelled = {};
    std::function<bool(const engine::TouchEvent&)> touchCheck = {};  // if it returns false, no drag begins
    bool autoMove = true;  // if false, the target stays in place and only the callbacks run
  };
  Draggable(engine::DisplayObject& target, Options options) : Component(target), options_(std::move(options)) {}

  bool touch(engine::TouchEvent&) override;

 private:
  const Options options_;
  Grip grip_;
};

}  // namespace lib
