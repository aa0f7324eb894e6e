#pragma once
// What both kinds of button share: the shrunken look of a press, and that of two pressed at once only one counts.

#include <functional>
#include <optional>

#include "lib/ui/button/filter.hpp"
#include "lib/ui/component.hpp"

namespace lib {

class BaseButton : public Component {
 public:
  /// Does it look pressed?
  bool pressed() const { return pressed_; }

 protected:
  BaseButton(engine::DisplayObject& target, double overScale, std::optional<engine::Size> region, Filter);

  bool isInside(engine::Point) const;
  /// Answers whether the look changed.
  bool showPressed(bool);
  /// Calls listeners while the target has its scale at rest, so that a scale which they set becomes the new one.
  void callAtRest(const std::function<void()>& listeners);

  /// From a press to its end a button has a claim to a release.
  void setClaim(bool);
  bool hasClaim() const { return claims_; }
  /// After a release that counts: takes the claims of the held buttons of the same kind.
  void beatRivals();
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

}  // namespace lib
