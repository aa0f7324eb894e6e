/*
 * Builds a scroll list around cells that a subclass supplies, and moves the objects pulled out of
 * them. `initialize` makes one drag handler, which serves both those objects and the ones given to
 * `makeDraggable`. Which finger is followed is kept in each object's `Grip`, not in the picker.
 */
#include "lib/controls/picker_view.hpp"

#include "engine/run.hpp"

namespace lib {

void PickerView::initialize(int count, PickerOptions options) {
  for (int index = 1; index <= count; ++index) onCellRender(index);
  // The cells must exist by now, because a missing width or height is measured from `view`.
  if (options.list.width == 0) options.list.width = view->width();
  if (options.list.height == 0) options.list.height = view->height();
  picker = add<DragableScrollView>(options.list);
  picker->insertContent(view);
  if (options.draggable) {
    dragAgent_ =
        guard([this](engine::DisplayObject& target, engine::TouchEvent& event) { return drag(target, event); });
    picker->onNewDragTouch(dragAgent_);
    picker->attachNewCardRender([this](engine::DisplayObject& cell) { return onNewItem(cell); });
  }
  // The drag handler is set by this point, so the hook may call `makeDraggable`.
  onRender();
  picker->render();
}

void PickerView::makeDraggable(engine::DisplayObject& target) {
  if (!dragAgent_) return;
  setTouchHandler(target, [drag = dragAgent_, &target](engine::TouchEvent& event) { return drag(target, event); });
}

bool PickerView::drag(engine::DisplayObject& target, engine::TouchEvent& event) {
  auto& touches = *engine::run().touches;
  Grip& grip = target.data<Grip>();
  if (event.phase == engine::TouchPhase::began) {
    if (touches.focus(grip.id()) == &target) return true;  // another finger is dragging it already
    grip.take(target, event);
    // The grip is taken before the hook runs, so a refusal has to release it below.
    if (onDragBegan(target, event) || event.fake) return true;
    grip.release();
    return false;
  }
  // A finger that the grip does not follow is swallowed without moving the object.
  if (!grip.follows(event)) return true;
  if (event.phase == engine::TouchPhase::moved) {
    const engine::Point step = grip.step(event, *target.parent());
    target.translate(step.x, step.y);
    onDragMoved(target, event);
  } else {
    touches.takeAway();
    onDragEnded(target, event);
  }
  return true;
}

}  // namespace lib
