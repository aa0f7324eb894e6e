#pragma once
// What screens often do with display objects, beyond what these do themselves.

#include <memory>
#include <string>

#include "engine/display/shapes.hpp"
#include "lib/graphics/zoom.hpp"

namespace lib {

// Making. Each goes on top of its parent.

/// At the size of the content area, fitted to the screen.
std::shared_ptr<engine::Image> addFullScreenBackground(engine::Group& parent, const std::string& imageFile,
                                                       Fit = Fit::zoomEven);
std::shared_ptr<engine::Rectangle> addFullScreenColorBackground(engine::Group& parent, engine::Color);
/// Half-dark glass over the screen, which swallows every touch: the backdrop of a popup.
std::shared_ptr<engine::Rectangle> addDimmer(engine::Group& parent);
/// Invisible, but fingers hit it.
std::shared_ptr<engine::Rectangle> newTouchArea(engine::Group& parent, const engine::Bounds&);

// Whole trees, children first.

/// Every touch listener hears a cancelled touch of id 0, so that no press or drag stays half done.
void cancelAllTouchEvent(engine::DisplayObject&);
/// Drops all listeners but those of `Finalize`.
void removeAllEvent(engine::DisplayObject&);

// On the screen.

/// The middle of what the object shows, which need not be its origin.
inline engine::Point getWorldPos(const engine::DisplayObject& object) { return object.contentBounds().centre(); }
/// Of the object and all groups above it together.
engine::Point getWorldScale(const engine::DisplayObject&);
double getWorldRotation(const engine::DisplayObject&);
/// What the object's own parent adds, as seen from another one.
engine::Point getLocalScaleDelta(const engine::DisplayObject& from, const engine::DisplayObject&);
double getLocalRotationDelta(const engine::DisplayObject& from, const engine::DisplayObject&);

/// Moves an object to the top of another group and keeps its place, size and angle on the screen. Between a mirrored
/// and an unmirrored group its `xScale` changes sign.
void changeParent(engine::DisplayObject&, engine::Group& newParent);

// Centring a group on what it holds.

/// The children move, and so the picture.
void centeringDisplayGroup(engine::Group&);
/// The origin moves, and the picture stays.
void resetGroupCenter(engine::Group&);
/// Then the group goes to a point of its parent.
void centeringTranslateTo(engine::Group&, engine::Point);

}  // namespace lib
