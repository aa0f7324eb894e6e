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

/// How a panel comes in.
struct PopupOptions {
  std::optional<engine::Point> from = {};  // in the coordinates of the panel's parent; else the origin
  std::optional<double> scale = {};        // given together with `from`, both become the origin
  double time = 250;
  std::optional<engine::Easing> easing = {};  // growing is linear, sliding ends elastic
  std::function<void()> onComplete = {};
};

class Trans : public engine::Group {
 public:
  /// The tweens are the owner's, who must outlive the popup's time on the screen.
  explicit Trans(lib::Context& owner) : transMgr_(owner.transMgr) {}
  const char* kind() const override { return "popup"; }

  /// The panel rests where and as it stands now; that place is also the origin, from which it grows.
  void extend(std::shared_ptr<engine::DisplayObject> panel, std::function<void()> onPopupComplete = {});

  void popup(PopupOptions = {});
  void moveIn(PopupOptions = {});
  /// Back into the origin. Touches stay blocked: the callback removes the popup or resets it.
  void onClose(std::function<void()> callback, engine::Easing = engine::Easing::linear);
  /// Ready to be shown again; the panel stays where it is.
  void resetTransforms();
  void stopReceiveTouchEvent(bool);

 private:
  void comeIn(engine::TweenOptions, std::function<void()> onComplete, double backdropTime);

  lib::TransitionManager& transMgr_;
  std::shared_ptr<engine::DisplayObject> panel_, blocker_;
  std::function<void()> onPopupComplete_;
  engine::Point origin_, restScale_;
  double originScale_ = 0.01;
};

}  // namespace app
