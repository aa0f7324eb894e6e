#pragma once
// Shows a card's work large, with one button that downloads or uploads it. It grows out of the card, and covers the
// screen until it has closed.
//
//   view().add<PreviewPopup>(*this)->open(card, "ui7-icon-5-3.png", [](PreviewPopup& popup) { ... popup.close(); });

#include <functional>

#include "app/screens/online/online_card.hpp"

namespace app {

class PreviewPopup : public engine::Group {
 public:
  /// Its parent must have no transform. The owner plays its sounds and runs its tweens.
  explicit PreviewPopup(lib::Context& owner);

  /// `onAction` is called at the release of the button, whose picture is `actionImage`. The popup then waits, dimmed
  /// and without buttons, until it is told to close.
  void open(const OnlineCard&, const std::string& actionImage, std::function<void(PreviewPopup&)> onAction);
  /// Shrinks back into the card, and removes itself.
  void close() { closeTowards(cardPlace_, cardScale_); }
  /// Does the same towards a point in content coordinates.
  void closeTowards(engine::Point, double scale);

  /// Returns the moving part, whose origin is the middle of the picture.
  engine::Group& panel() const { return *panel_; }

 private:
  std::shared_ptr<lib::ImageButton> addButton(const char* buttonName, const std::string& image, double overScale,
                                              std::function<void()> onRelease);

  lib::Context& owner_;
  std::shared_ptr<engine::Group> panel_, buttons_;
  std::shared_ptr<engine::DisplayObject> dimmer_, cover_;
  Thumbnails thumbnails_;  // its own, because the card's picture has too few pixels
  engine::Point cardPlace_;
  double cardScale_ = 1;
};

}  // namespace app
