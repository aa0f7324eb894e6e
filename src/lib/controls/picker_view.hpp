#pragma once
// A scroll list of cells out of which the child drags new things. A subclass makes the cells, makes what is pulled out
// and decides what becomes of it:
//
//   HatPicker::HatPicker(std::vector<Hat> hats) : hats_(std::move(hats)) {
//     initialize(hats_.size(), {.list = {.width = screen.rw, .padding = {20, 20}}, .draggable = true});
//   }

#include "lib/controls/dragable_scroll_view.hpp"

namespace lib {

struct PickerOptions {
  ScrollOptions list = {};  // a width or height of 0 is replaced by that of the cells
  bool draggable = false;   // whether things can be pulled out of the cells
};

class PickerView : public engine::Group {
 public:
  const char* kind() const override { return "picker"; }

  /// Lets any object be dragged like one that was pulled out. Does nothing unless the picker is `draggable`.
  void makeDraggable(engine::DisplayObject&);

  /// The group that holds the cells.
  const std::shared_ptr<engine::Group> view = std::make_shared<engine::Group>();
  /// The scroll list around `view`. It is null until `initialize` has run.
  std::shared_ptr<DragableScrollView> picker;

 protected:
  /// Builds the list with `count` cells. Call it once, from the constructor of the most derived class.
  void initialize(int count, PickerOptions = {});

  /// Adds the cell of a record, counted from 1, to `view` and positions it. It may leave the cell out.
  virtual void onCellRender(int index) = 0;
  /// Called when all cells are in the list. What is added to `view` after it has returned cannot be pulled out.
  virtual void onRender() {}
  /// Returns the object that is pulled out of a cell, added to some group at its origin, or null for none.
  virtual std::shared_ptr<engine::DisplayObject> onNewItem(engine::DisplayObject& /*cell*/) { return nullptr; }
  /// Returning false refuses the drag and leaves the touch to what lies below. The `fake` touch of an object that was
  /// just pulled out cannot be refused.
  virtual bool onDragBegan(engine::DisplayObject&, engine::TouchEvent&) { return true; }
  virtual void onDragMoved(engine::DisplayObject&, engine::TouchEvent&) {}
  /// Called once for each drag that began, when it is lifted or cancelled. All other held touches are cancelled first.
  virtual void onDragEnded(engine::DisplayObject&, engine::TouchEvent&) {}

 private:
  bool drag(engine::DisplayObject&, engine::TouchEvent&);

  DragableScrollView::DragTouch dragAgent_;
};

}  // namespace lib
