#include "lib/controls/dragable_scroll_view.hpp"

#include <algorithm>
#include <cmath>

#include "engine/run.hpp"
#include "lib/app.hpp"
#include "lib/graphics/display_ext.hpp"
#include "lib/math/geometry.hpp"
#include "lib/math/numbers.hpp"
#include "lib/touch/tap.hpp"

namespace lib {
namespace {

/// The default touch handler of a copy that is pulled out.
bool followUntilDropped(engine::DisplayObject& copy, engine::TouchEvent& event) {
  Grip& grip = copy.data<Grip>();
  if (event.phase == engine::TouchPhase::began)
    grip.take(copy, event);
  else if (!grip.follows(event))
    return true;
  else if (event.phase == engine::TouchPhase::moved)
    copy.setPosition(copy.position() + grip.step(event, *copy.parent()));
  else
    setTouchHandler(copy, {});
  return true;
}

}  // namespace

DragableScrollView::DragableScrollView(const ScrollOptions& options)
    : Container(options.width, options.height),
      options_(options),
      axis_{options.direction},
      content_(add<engine::Group>()),
      dragTouch_(followUntilDropped) {}

void DragableScrollView::insertContent(const std::shared_ptr<engine::Group>& content) {
  const engine::Bounds box = content->localBounds();
  for (const auto& child : content->children()) child->setPosition(child->position() - box.centre());
  std::exchange(content_, content)->remove();
  insert(content);
  content->setPosition(axis_.along((axis_.length(box) - axis_.length(localBounds())) / 2));
}

void DragableScrollView::render() {
  listening_.clear();
  for (const auto& item : content_->children())
    listening_.emplace_back(item->listen<engine::TouchEvent>([this](engine::TouchEvent& event) {
      if (event.phase != engine::TouchPhase::began || options_.dragDisabled || rolling_) return;
      item_ = event.target->weak();
      itemTouch_ = event.id;
    }));
  listening_.emplace_back(
      content_->listen<engine::TouchEvent>(guard([this](engine::TouchEvent& event) { return touch(event); })));
  home_ = place();
  overflow_ = axis_.length(content_->localBounds()) - axis_.length(localBounds());
  newTouchArea(*content_, content_->localBounds())->toBack();
}

void DragableScrollView::roll(double delay, double time, Callback<> onDone) {
  if (listening_.empty()) return;
  timers_.cancelAll();
  transitions_.cancelAll();
  rolling_ = true;
  hold_ = Hold::resting;
  axis_.place(*content_, farRest());
  const auto done = [this, onDone](auto&) {
    rolling_ = false;
    onDone();
  };
  transitions_.to(*content_,
                  axis_.tweenTo(startRest(),
                                {.time = time, .delay = delay, .easing = engine::Easing::outQuad, .onComplete = done}));
}

void DragableScrollView::onRemove() {
  timers_.cancelAll();
  transitions_.cancelAll();
  newCard_ = nullptr;
  dragTouch_ = nullptr;
}

bool DragableScrollView::touch(engine::TouchEvent& event) {
  using enum engine::TouchPhase;
  if (event.phase == began) {
    takeFinger(event);
    return true;
  }
  if (!grip_.follows(event)) return false;
  if (event.phase == moved) {
    if (hold_ == Hold::undecided)
      decide(event);
    else if (hold_ == Hold::scrolling)
      scroll(axis_.of(event.point()));
    else if (hold_ == Hold::pulling)
      pullOut(event);
    return true;
  }
  if (scrollable() && !springBack() && speed_ != 0) glide();
  if (event.phase == ended)
    Tap::touchEnded(event.id);
  else
    Tap::touchLost(event.id);
  return true;
}

void DragableScrollView::takeFinger(const engine::TouchEvent& event) {
  auto& touches = *engine::run().touches;
  const engine::TouchId earlier = grip_.id();
  const bool holdsEarlier = touches.focus(earlier) == content_.get();
  grip_.take(*content_, event);
  // The earlier finger no longer scrolls, but its events must not reach what lies below.
  if (holdsEarlier) touches.setFocus(*content_, earlier);
  if (itemTouch_ != event.id) item_.reset();
  hold_ = Hold::undecided;
  finger_ = axis_.of(event.point());
  speed_ = 0;
  timers_.cancelAll();
  Tap::touchLost(earlier);
}

void DragableScrollView::decide(const engine::TouchEvent& event) {
  const engine::Point start{event.xStart, event.yStart};
  const bool row = axis_.horizontal();
  const double threshold = row && scrollable() ? 80 : 25;  // units
  if (distance(start, event.point()) <= threshold) return;
  const double angle = angleOf(start, event.point());
  // A pull leads out of a row within 60 degrees of straight up, and out of a column within 75 degrees of the right.
  const bool across = row ? std::abs(angle + 90) <= 60 : std::abs(angle) <= 75;
  if (!item_.expired() && (across || !scrollable())) {
    hold_ = Hold::pulling;
    Tap::touchLost(event.id);
  } else {
    hold_ = scrollable() ? Hold::scrolling : Hold::resting;
    if (row) finger_ = event.x;  // otherwise the row would jump by the whole threshold
  }
}

void DragableScrollView::scroll(double to) {
  const double way = to - std::exchange(finger_, to);
  const double pace = axis_.horizontal() ? app().screen.rh / app().screen.h : 1;
  speed_ = sign(way) * clamp(0.8 * std::abs(way), 10 * pace, 180 * pace);
  const bool outOfRange = place() > home_ || place() < home_ - overflow_;
  axis_.place(*content_, place() + way * (outOfRange ? 0.4 : 1));
}

void DragableScrollView::pullOut(const engine::TouchEvent& event) {
  grip_.release();
  if (scrollable()) springBack();  // the finger may have stopped a glide past an end
  const auto item = item_.lock();
  if (!item || item->removed() || !newCard_) return;
  const engine::Point centre = getWorldPos(*item);
  const DragTouch handler = dragTouch_;
  const auto copy = NewCardRender(newCard_)(*item);
  if (!copy) return;
  copy->setPosition(copy->position() + copy->parent()->toLocal(centre));
  setTouchHandler(*copy, [handler, &held = *copy](engine::TouchEvent& touch) { return handler(held, touch); });
  engine::TouchEvent handed{engine::TouchPhase::began, event.id, centre.x, centre.y, centre.x, centre.y, event.time};
  handed.target = copy.get();
  handed.fake = true;
  handler(*copy, handed);
}

void DragableScrollView::glide() {
  constexpr int ticks = 34;  // each tick loses 3 % of the initial speed
  const auto tick = [this](engine::Timer& timer) {
    const double speed = speed_ * (1 - 0.03 * (timer.count() - 1));
    axis_.place(*content_, place() + speed * (pastAnEnd() ? 0.05 : 1));
    if (timer.count() == ticks) springBack();
  };
  timers_.setInterval(10, tick, ticks);
}

bool DragableScrollView::springBack() {
  if (!pastAnEnd()) return false;
  const double rest = std::clamp(place(), farRest(), startRest());
  transitions_.cancelAll();
  transitions_.to(*content_, axis_.tweenTo(rest, {.time = 200, .easing = engine::Easing::outQuad}));
  return true;
}

}  // namespace lib
