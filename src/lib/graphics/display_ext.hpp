#pragma once
// Helpers for display objects: backgrounds, touch areas, reparenting and centring.

#include <functional>
#include <memory>
#include <span>
#include <string>

#include "engine/display/shapes.hpp"
#include "lib/graphics/zoom.hpp"

namespace lib {

// Each of these adds an object on top of `parent`. Those that cover the screen expect a parent without a transform.

/// Adds a picture at the size of the content area and scales it to the screen. Throws if it cannot be loaded.
std::shared_ptr<engine::Image> addFullScreenBackground(engine::Group& parent, const std::string& imageFile,
                                                       Fit = Fit::zoomEven);
std::shared_ptr<engine::Rectangle> addFullScreenColorBackground(engine::Group& parent, engine::Color);
/// Adds the backdrop of a popup: a translucent dark layer over the screen that swallows every touch.
std::shared_ptr<engine::Rectangle> addDimmer(engine::Group& parent);
/// Adds an invisible rectangle that receives touches. The box is in the parent's coordinates.
std::shared_ptr<engine::Rectangle> newTouchArea(engine::Group& parent, const engine::Bounds&);
/// Adds an empty rectangle of the group's size, for a line around it.
std::shared_ptr<engine::Rectangle> addFrame(engine::Group&);

// These act on an object and all its descendants, children first.

/// Visits every object. A visit may remove objects.
void allChildren(engine::DisplayObject&, const std::function<void(engine::DisplayObject&)>& visit);
/// Sends every touch listener a cancelled touch with the id 0, which ends presses, drags and pinches. A `KVTButton`
/// ignores it.
void cancelAllTouchEvent(engine::DisplayObject&);
/// Drops all listeners but those of `Finalize`.
void removeAllEvent(engine::DisplayObject&);

// Position, scale and rotation on the screen.

/// Returns the centre of the object's bounding box in content coordinates. That need not be its origin.
inline engine::Point getWorldPos(const engine::DisplayObject& object) { return object.contentBounds().centre(); }
/// Tells whether the object's bounding box reaches into the visible part of the screen.
bool isOnScreen(const engine::DisplayObject&);
/// These return the product of the scales, and the sum of the rotations, of the object and all its ancestors.
engine::Point getWorldScale(const engine::DisplayObject&);
double getWorldRotation(const engine::DisplayObject&);
/// Returns the product of the scales of the ancestors alone.
engine::Point getParentScale(const engine::DisplayObject&);
/// Returns the sum of the positions of the object and all its ancestors. That is its place on the screen only if no
/// ancestor is scaled or turned.
engine::Point getOffsetFromParent(const engine::DisplayObject&);

// Scale and rotation as another object `from` sees them. They ignore mirroring; to move an object to another group, use
// `changeParent`.

/// These convert a scale and a rotation on the screen.
engine::Point worldScaleToLocalScale(const engine::DisplayObject& from, engine::Point worldScale);
double worldRotationToLocalRotation(const engine::DisplayObject& from, double worldRotation);
/// These return those of an object.
engine::Point getLocalScale(const engine::DisplayObject& from, const engine::DisplayObject&);
double getLocalRotation(const engine::DisplayObject& from, const engine::DisplayObject&);
/// These return those of the object's parent.
engine::Point getLocalScaleDelta(const engine::DisplayObject& from, const engine::DisplayObject&);
double getLocalRotationDelta(const engine::DisplayObject& from, const engine::DisplayObject&);

// Moving, turning and scaling.

/// Moves an object by the coordinates of the screen's centre.
void centerOnSceen(engine::DisplayObject&);
/// Moves, scales and turns an object as much as another one is moved, scaled and turned: in its own parent, or with
/// `onScreen` together with all its ancestors.
void setPositionAndDirection(engine::DisplayObject&, const engine::DisplayObject& like, bool onScreen);
/// Multiplies an object's scale so that a point of its bounding box stays where it is on the screen. The pivot is given
/// in fractions of that box. If `mover` is set, that object is shifted to make up for it, in place of the scaled one.
void anchorScale(engine::DisplayObject&, engine::Point pivot, double factor, engine::DisplayObject* mover = nullptr);
/// Returns a point of the screen relative to the middle of an object, in units of the object's own scale.
engine::Point getRelativePos(engine::Point content, const engine::DisplayObject&);
/// Converts points of an object into content coordinates, after moving them by `-offset`.
void verticesTranslate(std::span<engine::Point>, const engine::DisplayObject&, engine::Point offset = {});
/// Tells whether a point on the screen lies in the circle that is as wide as the object and centred on its origin.
bool checkPointInCircle(engine::Point content, const engine::DisplayObject& circle);

/// Moves an object to the top of another group and keeps its place, size and angle on the screen. Between a mirrored
/// and an unmirrored group its `xScale` changes sign.
void changeParent(engine::DisplayObject&, engine::Group& newParent);

/// Returns the lowest child to which this value is attached (see `DisplayObject::data`), or null.
template <class T>
std::shared_ptr<engine::DisplayObject> findObjectByKeyValue(const engine::Group& group, const T& value) {
  for (const auto& child : group.children())
    if (const T* attached = child->findData<T>(); attached && *attached == value) return child;
  return nullptr;
}
/// Puts the children into a new drawing order. `liesBelow` tells whether its first argument is drawn below the second.
void sort(engine::Group&,
          const std::function<bool(const engine::DisplayObject&, const engine::DisplayObject&)>& liesBelow);

// Centring a group on what it holds.

/// Moves the children so that their common centre lies on the group's origin. What the group shows moves on the screen.
void centeringDisplayGroup(engine::Group&);
/// Moves the group's origin to the centre of its content. Nothing moves on the screen.
void resetGroupCenter(engine::Group&);
/// Does the same, and then moves the group with all that it shows.
void centeringTranslateBy(engine::Group&, engine::Point way);
/// Centres the children on the origin, and then puts the group at a point in its parent's coordinates.
void centeringTranslateTo(engine::Group&, engine::Point);

}  // namespace lib
