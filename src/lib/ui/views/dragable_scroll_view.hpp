#pragma once
// A strip of items that scrolls, glides on after a flick and springs back at its ends. A drag across it, upwards out of
// a row or rightwards out of a column, pulls a copy of an item out. It follows the latest finger that came down on it.
//
//   auto list = view().add<DragableScrollView>(ScrollOptions{.width = screen.rw, .height = 290, .padding = {20, 20}});
//   list->insertContent(row);
//   list->attachNewCardRender([this](DisplayObject& item) { return newPart(item.name); });
//   list->render();

#include <functional>
#include <memory>
#include <vector>

#include "lib/system/callback.hpp"
#include "lib/system/timer_manager.hpp"
#include "lib/system/touch_manager.hpp"
#include "lib/system/transition_manager.hpp"
#include "lib/ui/views/direction.hpp"

namespace lib {

struct ScrollOptions {
  double width = 0, height = 0;
  Direction direction = Direction::horizontal;
  struct {
    double leading = 0, trailing = 0;
  } padding = {};               // between the ends of content and list, at rest
  bool scrollDisabled = false;  // then a drag in any direction pulls out
  bool dragDisabled = false;
};

class DragableScrollView : public engine::Container {
 public:
  explicit DragableScrollView(const ScrollOptions&);
  const char* kind() const override { return "list"; }

  /// Centres the group's children on its origin, and puts its first edge on the list's.
  void insertContent(const std::shared_ptr<engine::Group>&);
  /// Makes the children that the content has now the items, and puts an invisible backing behind them as its first.
  void render();
  engine::Group& handleGroup() const { return *content_; }

  /// Answers the copy, made at the origin of a group, or nothing. It is then laid over the item.
  using NewCardRender = std::function<std::shared_ptr<engine::DisplayObject>(engine::DisplayObject& item)>;
  void attachNewCardRender(NewCardRender render) { newCard_ = std::move(render); }
  /// Becomes each copy's touch handler, and first hears a `fake` beginning at the item's centre. Without one the copy
  /// follows the finger and stays where it is dropped.
  using DragTouch = std::function<bool(engine::DisplayObject& copy, engine::TouchEvent&)>;
  void onNewDragTouch(DragTouch handler) { dragTouch_ = std::move(handler); }

  void setListScrollable(bool on) { options_.scrollDisabled = !on; }
  void setItemDragable(bool on) { options_.dragDisabled = !on; }

  /// Shows what there is: rolls from the far end to the start, and meanwhile neither scrolls nor lets anything out.
  void roll(double delay, double time, Callback<> onDone = {});

 protected:
  void onRemove() override;

 private:
  enum class Hold { undecided, scrolling, pulling, resting };

  bool touch(engine::TouchEvent&);
  void decide(const engine::TouchEvent&);
  void scroll(double to);
  void pullOut(const engine::TouchEvent&);
  void glide();
  /// Answers whether the content lies past an end.
  bool springBack();

  bool scrollable() const { return !options_.scrollDisabled && !rolling_; }
  double place() const { return axis_.of(content_->position()); }
  double startRest() const { return home_ + options_.padding.leading; }
  double farRest() const { return std::min(startRest(), home_ - overflow_ - options_.padding.trailing); }
  bool pastAnEnd() const { return place() > startRest() || place() < farRest(); }

  ScrollOptions options_;
  const Axis axis_;
  std::shared_ptr<engine::Group> content_;
  std::vector<engine::ScopedSubscription> listening_;
  NewCardRender newCard_;
  DragTouch dragTouch_;
  double home_ = 0, overflow_ = 0;  // the content's first place, and how much longer it is than the list
  bool rolling_ = false;

  Grip grip_;
  Hold hold_ = Hold::undecided;
  std::weak_ptr<engine::DisplayObject> item_;  // where the finger came down
  engine::TouchId itemTouch_ = 0;
  double finger_ = 0, speed_ = 0;

  TimerManager timers_;
  TransitionManager transitions_;
};

}  // namespace lib
