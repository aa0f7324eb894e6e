#pragma once
// Helpers for display objects: backgrounds, touch areas, reparenting and centring.

#include <memory>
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

// These act on an object and all its descendants, children first.

/// Sends every touch listener a cancelled touch with the id 0, which ends presses, drags and pinches. A `KVTButton`
/// ignores it.
void cancelAllTouchEvent(engine::DisplayObject&);
/// Drops all listeners but those of `Finalize`.
void removeAllEvent(engine::DisplayObject&);

// Position, scale and rotation on the screen.

/// Returns the centre of the object's bounding box in content coordinates. That need not be its origin.
inline engine::Point getWorldPos(const engine::DisplayObject& object) { return object.contentBounds().centre(); }
/// These return the product of the scales, and the sum of the rotations, of the object and all its ancestors.
engine::Point getWorldScale(const engine::DisplayObject&);
double getWorldRotation(const engine::DisplayObject&);
/// Returns the sum of the positions of the object and all its ancestors. That is its place on the screen only if no
/// ancestor is scaled or turned.
engine::Point getOffsetFromParent(const engine::DisplayObject&);
/// These return the world scale and rotation of the object's parent, relative to those of `from`. They ignore
/// mirroring; to move an object to another group, use `changeParent`.
engine::Point getLocalScaleDelta(const engine::DisplayObject& from, const engine::DisplayObject&);
double getLocalRotationDelta(const engine::DisplayObject& from, const engine::DisplayObject&);

/// Moves an object to the top of another group and keeps its place, size and angle on the screen. Between a mirrored
/// and an unmirrored group its `xScale` changes sign.
void changeParent(engine::DisplayObject&, engine::Group& newParent);

// Centring a group on what it holds.

/// Moves the children so that their common centre lies on the group's origin. What the group shows moves on the screen.
void centeringDisplayGroup(engine::Group&);
/// Moves the group's origin to the centre of its content. Nothing moves on the screen.
void resetGroupCenter(engine::Group&);
/// Centres the children on the origin, and then puts the group at a point in its parent's coordinates.
void centeringTranslateTo(engine::Group&, engine::Point);

}  // namespace lib
