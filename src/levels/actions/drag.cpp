// Actions that let a child drag level objects.

#include "engine/touch/touch.hpp"
#include "levels/actions/actions.hpp"
#include "levels/triggers/context.hpp"
#include "lib/sound/sound_set.hpp"
#include "lib/touch/physics_drag.hpp"

namespace levels {
namespace {

std::shared_ptr<lib::PhysicsDrag> draggerOf(LevelActionContext& ctx) {
  return ctx.findKept<lib::PhysicsDrag>(Kept::mdragger, "");
}

struct DragSounds {
  lib::SoundSet select{"select_block"}, place{"place_block"};
};

/// Lets the child drag every object that is `draggable` by now.
struct EnableDrag : Action {
  using Action::Action;

  /// The sounds stay with the level, because the last one is heard when dragging ends.
  void onCreated() override {
    if (!ctx.findKept<DragSounds>(Kept::mdragger, "sounds"))
      ctx.keep(Kept::mdragger, "sounds", std::make_shared<DragSounds>());
  }

  void run() override {
    if (draggerOf(ctx)) return;
    constexpr double force = 1000;  // newtons; this lifts some 90 kg
    auto& dragger = ctx.keep(Kept::mdragger, "", std::make_shared<lib::PhysicsDrag>(force));
    dragger.addListener([](engine::TouchEvent& event) {
      if (event.phase == engine::TouchPhase::began) lib::app().sounds->play("select_block");
      if (event.endsTouch()) lib::app().sounds->play("place_block");
    });
    ctx.actionSignal.emit("enable_drag");
  }
};

/// Ends that, and drops what the child holds.
struct DisableDrag : Action {
  using Action::Action;
  void run() override {
    if (!draggerOf(ctx)) return;
    ctx.actionSignal.emit("disable_drag");
    ctx.drop(Kept::mdragger, "");
  }
};

/// Lets the target be dragged whenever dragging is enabled from now on.
struct MakeDraggable : Action {
  using Action::Action;
  bool isInitialized = false;
  void run() override {
    if (std::exchange(isInitialized, true)) return;
    ctx.actionSignal.listen("enable_drag", [&ctx = ctx, weak = target().weak()] {
      if (const auto object = weak.lock(); object && !object->removed()) draggerOf(ctx)->addObject(*object);
    });
  }
};

}  // namespace

void addDragActions(ActionManager& actions) {
  actions.add<EnableDrag>("enable_drag");
  actions.add<DisableDrag>("disable_drag");
  actions.add<MakeDraggable>("draggable");
}

}  // namespace levels
