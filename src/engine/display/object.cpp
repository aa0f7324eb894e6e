#include "engine/display/object.hpp"

#include <algorithm>

#include "engine/core/calls.hpp"
#include "engine/graphics/drawlist.hpp"
#include "engine/run.hpp"

namespace engine {

DisplayObject::DisplayObject() : DisplayObject(false) {}

DisplayObject::DisplayObject(bool isGroup) : isGroup_(isGroup) {
  if (Run* run = Run::alive()) ++run->living.objects;
}

DisplayObject::~DisplayObject() {
  if (Run* run = Run::alive()) --run->living.objects;
}

// The transform.

void DisplayObject::setPosition(double x, double y) {
  if (own_.tx == x && own_.ty == y) return;
  own_.tx = x;
  own_.ty = y;
  moved();
}

void DisplayObject::setScale(double xScale, double yScale) {
  if (xScale_ == xScale && yScale_ == yScale) return;
  xScale_ = xScale;
  yScale_ = yScale;
  turn();
}

void DisplayObject::setRotation(double degrees) {
  if (rotation_ == degrees) return;
  rotation_ = degrees;
  turn();
}

void DisplayObject::setMatrix(const Matrix& m) {
  if (own_ == m) return;
  own_ = m;
  const double determinant = m.a * m.d - m.b * m.c;
  const double xSign = (determinant < 0) != (yScale_ < 0) ? -1 : 1;
  xScale_ = xSign * std::hypot(m.a, m.b);
  yScale_ = xScale_ != 0 ? determinant / xScale_ : std::hypot(m.c, m.d);
  rotation_ = toDegrees(std::atan2(xSign * m.b, xSign * m.a));
  moved();
}

/// Rebuilds the matrix from scale and rotation.
void DisplayObject::turn() {
  double sine = 0, cosine = 1;
  if (rotation_ != 0) {
    sine = std::sin(toRadians(rotation_));
    cosine = std::cos(toRadians(rotation_));
    if (std::fmod(rotation_, 90) == 0) {  // quarter turns are exact, so that boxes stay axis-aligned
      sine = std::round(sine);
      cosine = std::round(cosine);
    }
  }
  own_.a = cosine * xScale_;
  own_.b = sine * xScale_;
  own_.c = -sine * yScale_;
  own_.d = cosine * yScale_;
  moved();
}

void DisplayObject::moved() {
  forgetPlace();
  resized();
}

void DisplayObject::setSize(double, double) { throw Error(std::string("The size of a ") + kind() + " cannot be set"); }

double DisplayObject::get(Property property) const {
  switch (property) {
    case Property::x:
      return x();
    case Property::y:
      return y();
    case Property::xScale:
      return xScale_;
    case Property::yScale:
      return yScale_;
    case Property::rotation:
      return rotation_;
    case Property::alpha:
      return alpha_;
    case Property::width:
      return width();
    case Property::height:
      return height();
  }
  return 0;
}

void DisplayObject::set(Property property, double value) {
  switch (property) {
    case Property::x:
      return setX(value);
    case Property::y:
      return setY(value);
    case Property::xScale:
      return setXScale(value);
    case Property::yScale:
      return setYScale(value);
    case Property::rotation:
      return setRotation(value);
    case Property::alpha:
      return setAlpha(value);
    case Property::width:
      return setSize(value, height());
    case Property::height:
      return setSize(width(), value);
  }
}

void DisplayObject::setAlpha(double alpha) {
  if (alpha_ == alpha) return;
  if ((alpha_ > 0) != (alpha > 0)) rearrange();
  alpha_ = alpha;
  forgetPlace();
}

void DisplayObject::setVisible(bool visible) {
  if (visible_ == visible) return;
  visible_ = visible;
  rearrange();
}

const Matrix& DisplayObject::toContentMatrix() const {
  if (!placed_) {
    toContent_ = parent_ ? parent_->toContentMatrix() * own_ : own_;
    shownAlpha_ = static_cast<float>(std::clamp(alpha_, 0.0, 1.0)) * (parent_ ? parent_->shownAlpha_ : 1);
    placed_ = true;
  }
  return toContent_;
}

// Bounding boxes.

namespace {

/// Grows `sum` to contain the box after it is transformed by `view`.
void addCorners(const Matrix& view, const Bounds& box, Bounds& sum) {
  const Point centre = view.apply(box.centre());
  const double w = box.width() / 2, h = box.height() / 2;
  const double x = std::abs(view.a) * w + std::abs(view.c) * h, y = std::abs(view.b) * w + std::abs(view.d) * h;
  sum.add(Bounds{centre.x - x, centre.y - y, centre.x + x, centre.y + y});
}

/// Tells whether `a` lies inside `b` without touching an edge of it.
bool liesWithin(const Bounds& a, const Bounds& b) {
  return a.xMin > b.xMin && a.yMin > b.yMin && a.xMax < b.xMax && a.yMax < b.yMax;
}

}  // namespace

void DisplayObject::measure(const Matrix& view, Bounds& sum) const { addCorners(view, localBounds(), sum); }

/// Returns the cached bounding box in the parent's coordinates.
const Bounds& DisplayObject::outerBox() const {
  if (!measured_) {
    outerBox_ = {};
    if (!boxless_) measure(own_, outerBox_);
    measured_ = true;
  }
  return outerBox_;
}

Bounds DisplayObject::contentBounds() const {
  Bounds box;
  if (!parent_) {
    box = outerBox();
  } else if (const Matrix& view = parent_->toContentMatrix(); view.turned() && !boxless_) {
    measure(toContentMatrix(), box);
  } else if (const Bounds& outer = outerBox(); !outer.empty()) {
    addCorners(view, outer, box);
  }
  if (box.empty()) box.add(toContent({}));
  return box;
}

void DisplayObject::setBoxless(bool boxless) {
  if (std::exchange(boxless_, boxless) != boxless) resized();
}

/// Marks the cached boxes of the object and its ancestors as stale.
void DisplayObject::resized() {
  DisplayObject* object = this;
  for (Group* group = parent_; group && group->innerMeasured_; group = group->parent_) {
    const bool inside = object->measured_ && liesWithin(object->outerBox_, group->innerBox_);
    group->onlyChanged_ = inside ? object : nullptr;
    group->innerMeasured_ = false;
    object->measured_ = false;
    object = group;
  }
  object->measured_ = false;
  if (Group* group = object->parent_; group && group->onlyChanged_ != object) group->onlyChanged_ = nullptr;
}

bool DisplayObject::hit(Point content) const {
  const Matrix& view = toContentMatrix();
  if (view.a * view.d == view.b * view.c) return false;  // scaled to zero
  return localBounds().contains(view.inverse().apply(content));
}

// Keeping the draw list up to date.

/// Marks the cached transform and alpha of the object and all its descendants as stale.
void DisplayObject::forgetPlace() {
  if (!placed_) return;
  placed_ = false;
  if (isGroup_)
    for (auto& child : static_cast<Group*>(this)->children_) child->forgetPlace();
  else
    repaint();
}

void DisplayObject::repaint() {
  if (drawList_) drawList_->touch(item_);
}

void DisplayObject::rearrange() {
  if (drawList_) drawList_->rearrange();
}

void DisplayObject::leaveDrawList() {
  if (!drawList_) return;
  drawList_->rearrange();
  drawList_ = nullptr;
  if (isGroup_)
    for (auto& child : static_cast<Group*>(this)->children_) child->leaveDrawList();
}

// Tree.

void DisplayObject::toFront() {
  if (parent_) parent_->insert(ref());
}

void DisplayObject::toBack() {
  if (parent_) parent_->insertAtBack(ref());
}

bool DisplayObject::isDisplayed() const {
  const DisplayObject* top = this;
  while (top->parent_) top = top->parent_;
  return !removed_ && dynamic_cast<const Stage*>(top);
}

void DisplayObject::addRemovalHook(std::function<void()> hook) { extras().removalHooks.push_back(std::move(hook)); }

void DisplayObject::runRemovalHooks() {
  while (extras_ && !extras_->removalHooks.empty()) {
    const auto hook = std::move(extras_->removalHooks.back());
    extras_->removalHooks.pop_back();
    protect(hook);
  }
}

void DisplayObject::remove() {
  const auto self = weak_from_this().lock();
  runRemovalHooks();
  if (finalized_) return;
  finalize();
  if (parent_) parent_->release(*this);
  discard();
}

/// Notifies the whole subtree of its removal. It stays intact until every object has been notified.
void DisplayObject::finalize() {
  if (finalized_) return;
  finalized_ = true;
  if (isGroup_) {
    const auto children = static_cast<Group*>(this)->children_;  // handlers may take some out
    for (auto child = children.rbegin(); child != children.rend(); ++child)
      if ((*child)->parent_ == this) (*child)->finalize();
  }
  runRemovalHooks();
  dispatch(Finalize{});
  protect([this] { onRemove(); });
  if (Run* run = Run::alive()) run->events.dispatch(Removal{*this});
}

/// Takes the notified subtree apart and drops its listeners.
void DisplayObject::discard() {
  finalize();  // a child may have been added while the others were notified
  removed_ = true;
  parent_ = nullptr;
  if (isGroup_) {
    auto& group = static_cast<Group&>(*this);
    group.onlyChanged_ = nullptr;
    for (auto& child : std::exchange(group.children_, {})) child->discard();
  }
  if (!extras_) return;
  extras_->events.clear();
  extras_->owned.clear();
}

void DisplayObject::clearListeners() {
  if (extras_) extras_->events.clearAllBut<Finalize>();
}

void DisplayObject::own(ScopedSubscription subscription) {
  if (removed_) return;
  std::erase_if(extras().owned, [](auto& earlier) { return !earlier.active(); });
  extras_->owned.emplace_back(std::move(subscription));
}

DisplayObject::Extras& DisplayObject::extras() {
  if (!extras_) extras_ = std::make_unique<Extras>();
  return *extras_;
}

// Groups.

Group::~Group() {
  for (auto& child : children_) {  // others may hold them
    child->leaveDrawList();
    child->parent_ = nullptr;
    child->forgetPlace();
  }
}

/// Inserts a child so that it has this index afterwards, or the last one if the index is too high.
void Group::insertAt(int index, const std::shared_ptr<DisplayObject>& child) {
  if (!child) throw Error("There is nothing to insert");
  if (child->parent_ == this) {
    const int to = std::min(index, count() - 1);
    if (children_[to] == child) return;
    const auto begin = children_.begin();
    const int from = indexOf(*child);
    if (from < to)
      std::rotate(begin + from, begin + from + 1, begin + to + 1);
    else
      std::rotate(begin + to, begin + from, begin + from + 1);
    if (drawList_) drawList_->reorder(*this);
    return;
  }
  if (child->finalized_) throw Error("A removed object cannot be inserted");
  for (const DisplayObject* above = this; above; above = above->parent_)
    if (above == child.get()) throw Error("A group cannot be inserted into itself");
  auto held = child->parent_ ? child->parent_->release(*child) : child;
  held->parent_ = this;
  held->drawn_ = false;
  held->forgetPlace();
  held->resized();
  children_.insert(children_.begin() + std::min(index, count()), std::move(held));
  rearrange();
}

void Group::insertAbove(const DisplayObject& sibling, const std::shared_ptr<DisplayObject>& child) {
  if (child.get() != &sibling) insertAt(indexWithout(child.get(), sibling) + 1, child);
}

void Group::insertBelow(const DisplayObject& sibling, const std::shared_ptr<DisplayObject>& child) {
  if (child.get() != &sibling) insertAt(indexWithout(child.get(), sibling), child);
}

/// Returns the index that `sibling` has once `moving` is taken out.
int Group::indexWithout(const DisplayObject* moving, const DisplayObject& sibling) const {
  if (sibling.parent_ != this) throw Error("The sibling is not in this group");
  const int index = indexOf(sibling);
  const bool liesBelow = moving && moving->parent_ == this && indexOf(*moving) < index;
  return liesBelow ? index - 1 : index;
}

/// Takes a child out without removing it.
std::shared_ptr<DisplayObject> Group::release(DisplayObject& child) {
  const auto place = children_.back().get() == &child ? children_.end() - 1 : children_.begin() + indexOf(child);
  auto held = std::move(*place);
  children_.erase(place);
  child.leaveDrawList();
  child.resized();
  onlyChanged_ = nullptr;
  child.parent_ = nullptr;
  child.forgetPlace();
  return held;
}

int Group::indexOf(const DisplayObject& child) const {
  for (int i = 0; i < count(); ++i)
    if (children_[i].get() == &child) return i;
  return -1;
}

std::shared_ptr<DisplayObject> Group::find(const std::string& name) const {
  for (auto child = children_.rbegin(); child != children_.rend(); ++child)
    if ((*child)->name == name) return *child;
  return nullptr;
}

void Group::clear() {
  const auto children = children_;
  for (auto child = children.rbegin(); child != children.rend(); ++child) (*child)->remove();
}

/// Returns the cached bounding box of the children, in the group's own coordinates.
const Bounds& Group::innerBox() const {
  if (!innerMeasured_) {
    if (onlyChanged_) {
      innerBox_.add(onlyChanged_->outerBox());
    } else {
      Bounds box;
      for (auto& child : children_) box.add(child->outerBox());
      innerBox_ = box;
    }
    innerMeasured_ = true;
  }
  return innerBox_;
}

void Group::measure(const Matrix& view, Bounds& sum) const {
  const Bounds& inner = innerBox();
  if (inner.empty()) return;
  if (!view.turned()) return addCorners(view, inner, sum);
  for (auto& child : children_)
    if (!child->boxless_) child->measure(view * child->own_, sum);
}

Bounds Group::localBounds() const { return innerBox().empty() ? Bounds{0, 0, 0, 0} : innerBox(); }

bool Group::hit(Point content) const {
  return std::any_of(children_.rbegin(), children_.rend(),
                     [&](auto& child) { return child->takesTouches() && child->hit(content); });
}

void Group::setMask(TextureRef grey, Point centre) {
  mask_ = std::move(grey);
  maskCentre_ = centre;
  rearrange();
}

void Group::cutTo(std::shared_ptr<const Shape> form) {
  form_ = std::move(form);
  rearrange();
}

void Container::setSize(double width, double height) {
  if (size_ == Size{width, height}) return;
  size_ = {width, height};
  resized();
}

void Container::measure(const Matrix& view, Bounds& sum) const { DisplayObject::measure(view, sum); }

bool Container::hit(Point content) const { return DisplayObject::hit(content) && Group::hit(content); }

}  // namespace engine
