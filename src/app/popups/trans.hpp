#pragma once
// A popup: a backdrop, which is its first child, and a panel that grows or slides in and shrinks away. While the panel
// moves the popup takes no touches.
//
//   auto popup = view().add<Trans>(*this);
//   lib::addDimmer(*popup);
//   popup->extend(popup->add<Card>());
//   popup->popup({.from = button->toContent({}), .scale = 0.01});
//   popup->onClose([popup = popup.get()] { popup->remove(); });

#include <functional>
#include <optional>

#include "engine/display/object.hpp"
#include "lib/context.hpp"

namespace app {

/// How a panel comes in. The "origin" is the position and scale from which it grows and into which it shrinks.
struct PopupOptions {
  std::optional<engine::Point> from = {};     // start position in the panel's parent; by default the origin
  std::optional<double> x = {}, y = {};       // one coordinate of it alone; the other is the origin's
  std::optional<double> scale = {};           // start scale; given with `from`, the two become the new origin
  double time = 250;                          // ms
  std::optional<engine::Easing> easing = {};  // by default linear for `popup`, outElastic for `moveIn`
  std::function<void()> onComplete = {};
};

class Trans : public engine::Group {
 public:
  /// The popup's tweens run on the owner, so they pause with it. Once the owner has ended, the popup no longer moves.
  explicit Trans(lib::Context& owner);
  const char* kind() const override { return "popup"; }

  /// Names the panel; call it once, before `popup` or `moveIn`. Its present position and scale are where it comes to
  /// rest, and that position is also the first origin. `onPopupComplete` is called whenever it has come in.
  void extend(std::shared_ptr<engine::DisplayObject> panel, std::function<void()> onPopupComplete = {});

  /// Makes the popup visible. The panel grows and fades in, and the backdrop fades in.
  void popup(PopupOptions = {});
  /// Makes the popup visible. The panel slides in at its full size, and the backdrop fades in.
  void moveIn(PopupOptions = {});
  /// Shrinks the panel into the origin in 250 ms and then calls back. Touches stay blocked, so the callback must remove
  /// the popup or call `resetTransforms`.
  void onClose(std::function<void()> callback, engine::Easing = engine::Easing::linear);
  /// Restores scale, alpha and touches after `onClose`. The panel's position is not restored.
  void resetTransforms();
  /// Puts an invisible blocker over the whole screen, above the panel, or takes it away.
  void stopReceiveTouchEvent(bool);

 private:
  engine::Point startOf(const PopupOptions&) const;
  void comeIn(engine::TweenOptions, std::function<void()> onComplete, double backdropTime);

  const std::function<void(engine::DisplayObject&, engine::TweenOptions)> tweenTo_, tweenFrom_;
  std::shared_ptr<engine::DisplayObject> panel_, blocker_;
  std::function<void()> onPopupComplete_;
  engine::Point origin_, restScale_;
  double originScale_ = 0.01;
};

}  // namespace app
