#pragma once
// Moves its target with one finger: the latest that came down on it.
//
//   Component::add<Draggable>(*scissors, {.onMoved = [this](DragEvent& drag) { cutTo(drag.point()); }});

#include <functional>

#include "lib/system/callback.hpp"
#include "lib/system/touch_manager.hpp"
#include "lib/ui/component.hpp"

namespace lib {

struct DragEvent : engine::TouchEvent {
  double dx = 0, dy = 0;  // of a move, in the coordinates of the target's parent
};

class Draggable : public Component {
 public:
  static constexpr std::string_view name = "draggable";
  struct Options {
    Callback<DragEvent&> onBegan = {}, onMoved = {}, onEnded = {}, onCancelled = {};
    std::function<bool(const engine::TouchEvent&)> touchCheck = {};  // may a drag begin here?
    bool autoMove = true;
  };
  Draggable(engine::DisplayObject& target, Options options) : Component(target), options_(std::move(options)) {}

  bool touch(engine::TouchEvent&) override;

 private:
  const Options options_;
  Grip grip_;
};

}  // namespace lib
