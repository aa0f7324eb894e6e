#pragma once
// The display tree. Groups hold their children; whoever else holds an object keeps valid, inert memory after its
// removal and can ask `removed()`.
//
//   auto& stage = *run().stage;
//   auto hill = stage.add<Group>();
//   auto box = hill->add<Rectangle>(100, 200, 40, 40);
//   box->setRotation(45);
//   box->remove();

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <typeindex>
#include <vector>

#include "engine/core/events.hpp"
#include "engine/core/geometry.hpp"
#include "engine/graphics/paint.hpp"

namespace engine {

class DrawList;
class Group;
class Shape;

/// Told once to every object of a removed subtree, deepest first, while it is still whole.
struct Finalize {};

/// Numbers that a tween can run.
enum class Property { x, y, xScale, yScale, rotation, alpha, width, height };

class DisplayObject : public std::enable_shared_from_this<DisplayObject> {
 public:
  DisplayObject();
  virtual ~DisplayObject();
  DisplayObject(const DisplayObject&) = delete;
  DisplayObject& operator=(const DisplayObject&) = delete;

  /// For the display tree as text: "group", "image" ...
  virtual const char* kind() const = 0;
  std::string name;

  // Place, in the parent's coordinates. Scale and rotation turn about the own origin.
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
  /// Place, scale and rotation at once. A slant lasts until scale or rotation are set again.
  void setMatrix(const Matrix& toParent);
  virtual void translate(double dx, double dy) { setPosition(x() + dx, y() + dy); }
  virtual void rotate(double degrees) { setRotation(rotation_ + degrees); }
  virtual void scale(double xFactor, double yFactor) { setScale(xScale_ * xFactor, yScale_ * yFactor); }

  // Size before the own scale. Shapes and containers can be given another one; a group has that of its content.
  virtual double width() const = 0;
  virtual double height() const = 0;
  virtual void setSize(double width, double height);
  double contentWidth() const { return contentBounds().width(); }
  double contentHeight() const { return contentBounds().height(); }

  double get(Property) const;
  void set(Property, double value);

  // Alpha and visibility act on all below.
  double alpha() const { return alpha_; }
  void setAlpha(double);
  bool visible() const { return visible_; }
  void setVisible(bool);
  /// Takes touches although it is hidden.
  bool hitTestable() const { return hitTestable_; }
  void setHitTestable(bool v) { hitTestable_ = v; }

  // Coordinates. An object in a canvas texture's drawing list converts to the texture's frame.
  const Matrix& toContentMatrix() const;
  Point toContent(Point own) const { return toContentMatrix().apply(own); }
  Point toLocal(Point content) const { return toContentMatrix().inverse().apply(content); }
  /// Box on screen of the object or of all that a group holds, hidden children too; right at once after any change. Of
  /// an empty group: a point at its origin.
  Bounds contentBounds() const;
  /// Without a box an object counts as an empty group here, and so leaves the boxes of those above it alone.
  void setBoxless(bool);
  /// The own box in own coordinates.
  virtual Bounds localBounds() const = 0;
  /// Is this content point on the object, in its own axes?
  virtual bool hit(Point content) const;

  // Tree.
  Group* parent() const { return parent_; }
  void toFront();
  void toBack();
  /// Takes off the whole subtree. A second call does nothing.
  void remove();
  bool removed() const { return removed_; }
  /// In the stage or in a canvas texture's drawing list, not merely alive.
  bool isDisplayed() const;
  /// Runs before the removal, the last added first; at the latest when a parent is removed. Once.
  void addRemovalHook(std::function<void()>);

  // Events of this object: TouchEvent, Finalize, Collision and the app's own.
  template <class E, class F>
  Subscription listen(F listener) {
    return extras().events.listen<E>(std::move(listener));
  }
  template <class E>
  void dispatch(E&& event) {
    if (extras_) hold([&] { extras_->events.dispatch(std::forward<E>(event)); });
  }
  template <class E>
  bool has() const {
    return extras_ && extras_->events.has<E>();
  }
  Events* events() const { return extras_ ? &extras_->events : nullptr; }
  /// Drops all listeners but those of `Finalize`.
  void clearListeners();

  /// What any object can carry besides: one value of each type, made at first use.
  template <class T>
  T& data() {
    for (auto& [type, value] : extras().data)
      if (type == typeid(T)) return *static_cast<T*>(value.get());
    return *static_cast<T*>(extras_->data.emplace_back(typeid(T), std::make_shared<T>()).second.get());
  }
  template <class T>
  T* findData() const {
    if (extras_)
      for (auto& [type, value] : extras_->data)
        if (type == typeid(T)) return static_cast<T*>(value.get());
    return nullptr;
  }

  template <class T = DisplayObject>
  std::shared_ptr<T> ref() {
    return std::static_pointer_cast<T>(shared_from_this());
  }
  template <class T = DisplayObject>
  std::weak_ptr<T> weak() {
    return ref<T>();
  }

 protected:
  /// The object's own cleaning up; listeners and fields are still whole.
  virtual void onRemove() {}
  /// Adds the object's box, seen through `view` from own coordinates.
  virtual void measure(const Matrix& view, Bounds& sum) const;

  // What a subclass tells when it changes:
  /// its box;
  void resized();
  /// what its vertices hold;
  void repaint();
  /// whether it is drawn at all, in which order, and with which pictures, blending and effect.
  void rearrange();

 private:
  friend class CanvasTexture;
  friend class DrawList;
  friend class Group;
  explicit DisplayObject(bool isGroup);
  struct Extras {
    Events events;
    std::vector<std::function<void()>> removalHooks;
    std::vector<std::pair<std::type_index, std::shared_ptr<void>>> data;
  };
  Extras& extras();
  /// Keeps the object in memory while its listeners run.
  template <class F>
  void hold(F run) {
    auto self = weak_from_this().lock();
    run();
  }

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

  // Derived, and worked out when asked for. Below an object without `placed_` there is none with it; above one without
  // `measured_` none with it that depends on its box.
  mutable Matrix toContent_;
  mutable Bounds outerBox_;  // in the parent's coordinates
  mutable float shownAlpha_ = 1;
  mutable bool placed_ = false, measured_ = false;

  const bool isGroup_;
  bool visible_ = true, hitTestable_ = false, boxless_ = false, removed_ = false, finalized_ = false;
  bool drawn_ = false;  // into its canvas texture, since it came there
  int item_ = -1;
  DrawList* drawList_ = nullptr;
};

class Group : public DisplayObject {
 public:
  Group() : DisplayObject(true) {}
  ~Group() override;
  const char* kind() const override { return "group"; }

  /// Makes an object on top of the others.
  template <class T, class... Args>
  std::shared_ptr<T> add(Args&&... args) {
    auto object = std::make_shared<T>(std::forward<Args>(args)...);
    insert(object);
    return object;
  }
  /// A picture from a file, or nothing when it is missing or damaged. Without a size one pixel is one unit.
  std::shared_ptr<class Image> addImage(const std::string& file, std::optional<Size> size = {});

  /// On top, or at a position from 1 (rearmost). The child leaves its old parent and keeps everything of its own.
  /// Inserting a child again only reorders it and costs next to nothing.
  void insert(const std::shared_ptr<DisplayObject>& child);
  void insert(int position, const std::shared_ptr<DisplayObject>& child);

  /// Children from the rearmost to the topmost, counted from 0 here.
  int count() const { return static_cast<int>(children_.size()); }
  DisplayObject& child(int index) const { return *children_[index]; }
  const std::vector<std::shared_ptr<DisplayObject>>& children() const { return children_; }
  int indexOf(const DisplayObject& child) const;
  /// The topmost child of that name, or nothing.
  std::shared_ptr<DisplayObject> find(const std::string& name) const;
  /// Removes all children; the group stays usable.
  void clear();

  double width() const override { return localBounds().width(); }
  double height() const override { return localBounds().height(); }
  Bounds localBounds() const override;
  bool hit(Point content) const override;

  /// A grey picture, its centre at a point of this group: white shows, black and everything outside does not.
  void setMask(TextureRef grey, Point centre = {});
  /// Shows only on the opaque part of a shape's picture, wherever that stands.
  void cutTo(std::shared_ptr<const Shape> form);

 protected:
  void measure(const Matrix& view, Bounds& sum) const override;
  bool clips_ = false;

 private:
  friend class DisplayObject;
  friend class DrawList;
  friend class Renderer;
  const Bounds& innerBox() const;
  std::shared_ptr<DisplayObject> release(DisplayObject&);

  std::vector<std::shared_ptr<DisplayObject>> children_;
  mutable Bounds innerBox_;
  mutable bool innerMeasured_ = false;
  const DisplayObject* onlyChanged_ = nullptr;  // since then; it touched no edge, so the box can only grow
  TextureRef mask_;
  Point maskCentre_;
  std::shared_ptr<const Shape> form_;
};

/// The top of what is drawn: the stage, and the drawing list of each canvas texture.
class Stage : public Group {
 public:
  const char* kind() const override { return "stage"; }
};

/// A group that cuts drawing and touches alike to a box about its origin, in its own axes.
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
