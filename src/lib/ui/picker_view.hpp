#pragma once
// A scroll list of cells out of which the child drags new things. A subclass makes the cells, makes what is pulled out
// and decides what becomes of it:
//
//   HatPicker::HatPicker(std::vector<Hat> hats) : hats_(std::move(hats)) {
//     initialize(hats_.size(), {.list = {.width = screen.rw, .padding = {20, 20}}, .draggable = true});
//   }

#include "lib/ui/views/dragable_scroll_view.hpp"

namespace lib {

struct PickerOptions {
  ScrollOptions list = {};  // a width or height of 0: that of the cells
  bool draggable = false;
};

class PickerView : public engine::Group {
 public:
  const char* kind() const override { return "picker"; }

  /// From now on any object is dragged like one that was pulled out. Does nothing unless the picker is `draggable`.
  void makeDraggable(engine::DisplayObject&);

  /// Holds the cells.
  const std::shared_ptr<engine::Group> view = std::make_shared<engine::Group>();
  std::shared_ptr<DragableScrollView> picker;

 protected:
  /// Once, by the constructor of the last subclass.
  void initialize(int count, PickerOptions = {});

  /// Adds the cell of a record, counted from 1, to `view` and places it; or leaves it out.
  virtual void onCellRender(int index) = 0;
  /// The list has its cells; what is added to `view` after this cannot be pulled out.
  virtual void onRender() {}
  /// The new object, at the origin of a group, or nothing.
  virtual std::shared_ptr<engine::DisplayObject> onNewItem(engine::DisplayObject& /*cell*/) { return nullptr; }
  /// False leaves a real touch to what lies below. A `fake` one, of an object just pulled out, cannot be refused.
  virtual bool onDragBegan(engine::DisplayObject&, engine::TouchEvent&) { return true; }
  virtual void onDragMoved(engine::DisplayObject&, engine::TouchEvent&) {}
  /// Once for each drag that began, lifted or cancelled. All other fingers have lost their hold by then.
  virtual void onDragEnded(engine::DisplayObject&, engine::TouchEvent&) {}

 private:
  bool drag(engine::DisplayObject&, engine::TouchEvent&);

  DragableScrollView::DragTouch dragAgent_;
};

}  // namespace lib
