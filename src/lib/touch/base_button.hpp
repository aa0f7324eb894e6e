#pragma once
// What `Button` and `KVTButton` share. The target shrinks while it is pressed. A finger that is lifted or moved on a
// blocker above the button cancels the press. Of two buttons of the same class that are pressed at once, only the one
// that is released first counts.

#include <functional>
#include <optional>

#include "lib/touch/component.hpp"
#include "lib/touch/filter.hpp"

namespace lib {

class BaseButton : public Component {
 public:
  void enable() override;
  /// Tells whether the button looks pressed: a finger holds it and is inside.
  bool pressed() const { return pressed_; }

 protected:
  /// `overScale` multiplies the target's scale while it is pressed.
  BaseButton(engine::DisplayObject& target, double overScale, std::optional<engine::Size> region, Filter);

  /// Tells whether a point in content coordinates lies in the target's bounding box, or in the region centred on it.
  bool isInside(engine::Point) const;
  /// Shrinks or restores the target. Returns whether that was a change.
  bool showPressed(bool);
  /// Calls listeners while the target has its normal scale, so that a scale which they set becomes the new normal one.
  void callAtRest(const std::function<void()>& listeners);

  /// Returns false for a press by a hand that drums on, as `ignoreDrumming` tells.
  bool isMeant(const engine::TouchEvent& press) const;
  /// A press that is meant gives the button a claim. Only a button that still has its claim can be released.
  void setClaim(bool);
  bool hasClaim() const { return claims_; }
  /// Takes the claim from every other button of the same class whose filter conflicts. Call it after a release.
  void beatRivals();
  /// Called when another button's release has taken this one's claim.
  virtual void onBeaten() {}

  const std::optional<engine::Size> region_;

 private:
  void shrink();
  void unshrink();

  const double overScale_;
  const Filter filter_;
  engine::Point restScale_;
  bool pressed_ = false, shrunk_ = false, claims_ = false;
};

/// Call it when a tap may have brought the group's buttons under the finger. A child often taps twice, or drums on, and
/// still means what lay there before. They ignore such a hand until it has paused for half a second, or `longest` ms
/// are over. Another hand is heard at once.
void ignoreDrumming(engine::Group&, double longest = 1000);

}  // namespace lib
