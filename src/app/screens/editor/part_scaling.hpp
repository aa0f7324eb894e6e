#pragma once
// The size of parts under the child's fingers: a part swells a little while it is lifted, and the one that was put down
// last is the scale target, which wears an outline and follows the size slider.

#include <optional>

#include "app/screens/editor/fresh_part.hpp"
#include "lib/core/callback.hpp"
#include "lib/time/transition_manager.hpp"

namespace app {

class PartScaling {
 public:
  /// Is called with the slider's value for a new scale target, from -1 to 1, or with nothing when there is no target.
  lib::Callback<std::optional<double>> onTargetChange;

  /// Shows the part's drop shadow and lets it grow until its longer side is 6 units longer than at rest. It begins at
  /// `from` times its resting size.
  void lift(CharacterPart&, double from = 1);
  /// Returns the part's present scale divided by its resting scale.
  static double swelling(const CharacterPart&);
  /// Gives a part its resting scale at once. Do so before it is measured or put into another group.
  void rest(CharacterPart&);
  /// Takes the drop shadow from a part at rest and lets it settle from `swelling` times its size.
  void setDown(CharacterPart&, double swelling);

  void setCurrentScaleTarget(CharacterPart&);
  void clearCurrentScaleTarget();
  /// Sizes the scale target by the slider's value, from -1 to 1, and returns it. Returns null without a target.
  PartRef setScaleValue(double);

 private:
  void glide(CharacterPart&, double from, double to, double time);

  lib::TransitionManager transMgr_;
  std::weak_ptr<CharacterPart> target_;
};

}  // namespace app
