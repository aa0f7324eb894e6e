#pragma once
// The display tree. Groups own their children. Anybody else may hold an object too: after its removal it stays valid
// but inert, and `removed()` tells so.
//
//   auto& stage = *run().stage;
//   auto hill = stage.add<Group>();
//   auto box = hill->add<Rectangle>(100, 200, 40, 40);
//   box->setRotation(45);
//   box->remove();
//
// Lengths are in content units, y points down, and angles are degrees clockwise. There are three coordinate spaces: an
// object's own ("local"), its parent's, and the screen's ("content").

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/core/events.hpp"
#include "engine/core/geometry.hpp"
#include "engine/core/lifetime.hpp"
#include "engine/core/typed_data.hpp"
#include "engine/graphics/paint.hpp"

namespace engine {

class DisplayObject;
class DrawList;
class Group;
class Shape;

/// Sent once to every object of a subtree that is being removed, deepest first, while the subtree is still intact.
struct Finalize {};
/// Sent to the run's events for each of these objects, after its own `Finalize`.
struct Removal {
  DisplayObject& object;
};

/// The properties that a tween can animate.
enum class Property { x, y, xScale, yScale, rotation, alpha, width, height };

class DisplayObject : public std::enable_shared_from_this<DisplayObject> {
 public:
  DisplayObject();
  virtual ~DisplayObject();
  DisplayObject(const DisplayObject&) = delete;
  DisplayObject& operator=(const DisplayObject&) = delete;

  /// Returns a word for the type, such as "group" or "image", for messages and dumps of the tree.
  virtual const char* kind() const = 0;
  std::string name;

  // The transform. The position is in the parent's coordinates; scale and rotation are about the object's own origin.
  double x() const { return own_.tx; }
  double y() const { return own_.ty; }
  Point position() const { return {x(), y()}; }
  double xScale() const { return xScale_; }
  double yScale() const { return yScale_; }
  double rotation() const { return rotation_; }
  void setX(double v) { setPosition(v, y()); }
  void setY(double v) { setPosition(x(), v); }
  void setPosition(double x, double y);
  void setPosition(Point p) { setPosition(p.x, p.y); }
  void setScale(double xScale, double yScale);
  void setScale(double both) { setScale(both, both); }
  void setXScale(double v) { setScale(v, yScale_); }
  void setYScale(double v) { setScale(xScale_, v); }
  void setRotation(double degrees);
  /// Sets position, scale and rotation at once. `yScale` keeps its sign, so a new mirroring shows in `xScale`. A shear
  /// lasts until scale or rotation is set again.
  void setMatrix(const Matrix& toParent);
  virtual void translate(double dx, double dy) { setPosition(x() + dx, y() + dy); }
  virtual void rotate(double degrees) { setRotation(rotation_ + degrees); }
  virtual void scale(double xFactor, double yFactor) { setScale(xScale_ * xFactor, yScale_ * yFactor); }

  // The size before the object's own scale. A group has the size of its content. Only shapes and containers can be
  // resized; for the others `setSize` throws. `contentWidth` and `contentHeight` are the size on the screen.
  virtual double width() const = 0;
  virtual double height() const = 0;
  virtual void setSize(double width, double height);
  double contentWidth() const { return contentBounds().width(); }
  double contentHeight() const { return contentBounds().height(); }

  double get(Property) const;
  void set(Property, double value);

  // Alpha (0 to 1) and visibility also apply to all descendants.
  double alpha() const { return alpha_; }
  void setAlpha(double);
  bool visible() const { return visible_; }
  void setVisible(bool);
  /// A hit-testable object receives touches even while it is hidden or fully transparent.
  bool hitTestable() const { return hitTestable_; }
  void setHitTestable(bool v) { hitTestable_ = v; }
  /// Tells whether the object is visible or hit-testable. A touch reaches it only if that holds for its ancestors too.
  bool takesTouches() const { return (visible_ && alpha_ > 0) || hitTestable_; }

  // Conversions between local and content coordinates. For an object in a canvas texture's drawing list, "content"
  // means the texture's coordinates.
  const Matrix& toContentMatrix() const;
  Point toContent(Point own) const { return toContentMatrix().apply(own); }
  Point toLocal(Point content) const { return toContentMatrix().inverse().apply(content); }
  /// Returns the bounding box in content coordinates, always up to date. A group's box includes its hidden children;
  /// that of an empty group is a point at its origin.
  Bounds contentBounds() const;
  /// A boxless object is measured like an empty group, so it adds nothing to the bounds of its ancestors.
  void setBoxless(bool);
  /// Returns the bounding box in local coordinates.
  virtual Bounds localBounds() const = 0;
  /// Tells whether a point in content coordinates lies on the object. The test follows the object's rotation.
  virtual bool hit(Point content) const;

  // The tree. `parent` is null for an object that is in no group; `toFront` and `toBack` then do nothing.
  Group* parent() const { return parent_; }
  void toFront();
  void toBack();
  /// Removes the object and all its descendants for good, with their listeners. A second call does nothing.
  void remove();
  bool removed() const { return removed_; }
  /// Tells whether the object hangs in the stage or in a canvas texture's drawing list, visible or not.
  bool isDisplayed() const;
  /// Adds a function that runs once, just before the object or an ancestor is removed. The last one added runs first.
  void addRemovalHook(std::function<void()>);

  /// Wraps a callback that uses this object, so that it does nothing once the object is removed or destroyed. During a
  /// call the object stays in memory, even if the callback removes it. It may be used in a constructor.
  template <class F>
  auto guard(F call) {
    return extras().lifetime.guard(
        [this, call = std::move(call)]<class... Args, class Result = std::invoke_result_t<F&, Args...>>(
            Args&&... arguments) mutable -> Result {
          if (finalized_) return Result();
          const auto held = weak_from_this().lock();
          return call(std::forward<Args>(arguments)...);
        });
  }

  // Events of this object: TouchEvent, Finalize, Collision and any struct of the app. Listeners end when the object is
  // removed, and the object stays in memory while they run, so they need no guard to use it.
  template <class E, class F>
  Subscription listen(F listener) {
    return extras().events.listen<E>(std::move(listener));
  }
  template <class E>
  void dispatch(E&& event) {
    if (!extras_) return;
    const auto held = weak_from_this().lock();  // a listener may drop the last reference to the object
    extras_->events.dispatch(std::forward<E>(event));
  }
  template <class E>
  bool has() const {
    return extras_ && extras_->events.has<E>();
  }
  /// Returns null if nothing has ever been attached to the object.
  Events* events() const { return extras_ ? &extras_->events : nullptr; }
  /// Drops all listeners but those of `Finalize`.
  void clearListeners();
  /// Ends a subscription to somebody else's events together with this object. It can have any number of them:
  ///
  ///   snow->own(run().events.listen<FrameEvent>([&flakes = *snow](auto&) { flakes.fall(); }));
  void own(ScopedSubscription);

  /// Returns the value of type T that is attached to this object, default-constructing it at first use. T is a struct
  /// that only the calling module uses.
  template <OwnType T>
  T& data() {
    return extras().data.get<T>();
  }
  /// Returns the attached value of type T, or null if there is none.
  template <OwnType T>
  T* findData() const {
    return extras_ ? extras_->data.find<T>() : nullptr;
  }

  /// Returns an owning pointer, cast to T without a check. Neither this nor `weak` works in a constructor.
  template <class T = DisplayObject>
  std::shared_ptr<T> ref() {
    return std::static_pointer_cast<T>(shared_from_this());
  }
  template <class T = DisplayObject>
  std::weak_ptr<T> weak() {
    return ref<T>();
  }

 protected:
  /// Called once during the removal, after the `Finalize` listeners. Children and listeners are still there.
  virtual void onRemove() {}
  /// Adds the object's bounding box to `sum`. `view` transforms local coordinates into those of `sum`.
  virtual void measure(const Matrix& view, Bounds& sum) const;

  // A subclass calls these to invalidate what is cached about it.
  /// Its bounding box has changed.
  void resized();
  /// The content of its vertices has changed.
  void repaint();
  /// Its visibility, drawing order, textures, blending or effect have changed.
  void rearrange();

 private:
  friend class CanvasTexture;
  friend class DrawList;
  friend class Group;
  explicit DisplayObject(bool isGroup);
  /// What few objects need. It is allocated at first use.
  struct Extras {
    Events events;
    Lifetime lifetime;
    std::vector<std::function<void()>> removalHooks;
    std::vector<ScopedSubscription> owned;
    TypedData data;
  };
  Extras& extras();

  void turn();
  void moved();
  void forgetPlace();
  void leaveDrawList();
  const Bounds& outerBox() const;
  void runRemovalHooks();
  void finalize();
  void discard();

  Group* parent_ = nullptr;
  Matrix own_;  // to the parent's coordinates
  double xScale_ = 1, yScale_ = 1, rotation_ = 0, alpha_ = 1;
  std::unique_ptr<Extras> extras_;

  // Caches, filled on demand, with their validity flags. If an object's transform is stale (`placed_`), so are those of
  // all its descendants. If its box is stale (`measured_`), so are those of the ancestors that depend on it.
  mutable Matrix toContent_;
  mutable Bounds outerBox_;  // in the parent's coordinates
  mutable float shownAlpha_ = 1;
  mutable bool placed_ = false, measured_ = false;

  const bool isGroup_;
  bool visible_ = true, hitTestable_ = false, boxless_ = false, removed_ = false, finalized_ = false;
  bool drawn_ = false;  // it has been drawn into its canvas texture since it was inserted
  int item_ = -1;       // its index in the draw list
  DrawList* drawList_ = nullptr;
};

class Group : public DisplayObject {
 public:
  Group() : DisplayObject(true) {}
  ~Group() override;
  const char* kind() const override { return "group"; }

  /// Constructs an object and inserts it on top of the other children.
  template <class T, class... Args>
  std::shared_ptr<T> add(Args&&... args) {
    auto object = std::make_shared<T>(std::forward<Args>(args)...);
    insert(object);
    return object;
  }
  /// Adds a picture from a file. Returns null if the file is missing or damaged. Without a size, a pixel is one unit.
  std::shared_ptr<class Image> addImage(const std::string& file, std::optional<Size> size = {});

  /// Inserts a child on top of the others, or behind them. It leaves its old parent and keeps its own transform;
  /// `lib::changeParent` keeps its place on the screen instead. Inserting a child again only reorders it, which is
  /// cheap. Throws for null, for a removed object and for an ancestor.
  void insert(const std::shared_ptr<DisplayObject>& child) { insertAt(count(), child); }
  void insertAtBack(const std::shared_ptr<DisplayObject>& child) { insertAt(0, child); }
  /// Inserts `child` directly in front of, or directly behind, `sibling`. Throws if `sibling` is not in this group.
  void insertAbove(const DisplayObject& sibling, const std::shared_ptr<DisplayObject>& child);
  void insertBelow(const DisplayObject& sibling, const std::shared_ptr<DisplayObject>& child);

  // The children, from the rearmost (index 0) to the topmost.
  int count() const { return static_cast<int>(children_.size()); }
  DisplayObject& child(int index) const { return *children_[index]; }
  const std::vector<std::shared_ptr<DisplayObject>>& children() const { return children_; }
  /// Returns -1 for an object that is not a child.
  int indexOf(const DisplayObject& child) const;
  /// Returns the topmost direct child of that name, or null.
  std::shared_ptr<DisplayObject> find(const std::string& name) const;
  /// Removes all children; the group stays usable.
  void clear();

  double width() const override { return localBounds().width(); }
  double height() const override { return localBounds().height(); }
  Bounds localBounds() const override;
  bool hit(Point content) const override;

  /// Masks the group with a grey picture whose centre lies at a point in local coordinates. The group shows where the
  /// picture is white, and not where it is black or outside it. Null takes the mask away.
  void setMask(TextureRef grey, Point centre = {});
  /// Shows the group only where the picture of `form` is opaque, wherever in the tree that shape is. Null undoes it.
  void cutTo(std::shared_ptr<const Shape> form);

 protected:
  void measure(const Matrix& view, Bounds& sum) const override;
  bool clips_ = false;

 private:
  friend class DisplayObject;
  friend class DrawList;
  friend class Renderer;
  const Bounds& innerBox() const;
  void insertAt(int index, const std::shared_ptr<DisplayObject>& child);
  int indexWithout(const DisplayObject* moving, const DisplayObject& sibling) const;
  std::shared_ptr<DisplayObject> release(DisplayObject&);

  std::vector<std::shared_ptr<DisplayObject>> children_;
  mutable Bounds innerBox_;
  mutable bool innerMeasured_ = false;
  // The only child that has changed since the box was measured. It touched no edge, so the box can only have grown.
  const DisplayObject* onlyChanged_ = nullptr;
  TextureRef mask_;
  Point maskCentre_;
  std::shared_ptr<const Shape> form_;
};

/// The root of a tree that is drawn: the screen's stage, or the drawing list of a canvas texture.
class Stage : public Group {
 public:
  const char* kind() const override { return "stage"; }
};

/// A group that clips both drawing and touches to a rectangle centred on its origin, in local coordinates.
class Container : public Group {
 public:
  Container(double width, double height) : size_{width, height} { clips_ = true; }
  const char* kind() const override { return "container"; }
  double width() const override { return size_.width; }
  double height() const override { return size_.height; }
  void setSize(double width, double height) override;
  Bounds localBounds() const override { return Bounds::around({}, size_); }
  bool hit(Point content) const override;

 protected:
  void measure(const Matrix& view, Bounds& sum) const override;

 private:
  Size size_;
};

}  // namespace engine
