#pragma once
// Shows a card's work large, with one button that downloads or uploads it. It grows out of the card, and covers the
// screen until it has closed.
//
//   view().add<PreviewPopup>(*this, exchange)->open(card, "ui7-icon-5-3.png", [work](PreviewPopup& popup) {
//     popup.startTransfer().upload(work, popup.guard([&popup] { popup.close(); }), ...);
//   });

#include <functional>

#include "app/screens/online/online_card.hpp"
#include "app/works/work_exchange.hpp"

namespace app {

class PreviewPopup : public engine::Group {
 public:
  /// Its parent must have no transform. The owner plays its sounds and runs its tweens. The exchange must have nothing
  /// else to do, because its work ends when the child gives up.
  PreviewPopup(lib::Context& owner, WorkExchange&);

  /// `onAction` is called at the release of the button, whose picture is `actionImage`. The popup then waits, dimmed
  /// and without buttons, until it is told to close.
  void open(const OnlineCard&, const std::string& actionImage, std::function<void(PreviewPopup&)> onAction);
  /// Returns the exchange, for the download or upload. That can take an hour on a slow line, so after 15 s the popup
  /// lights up again, and its close button gives up.
  WorkExchange& startTransfer();
  /// Shrinks back into the card, and removes itself.
  void close() { closeTowards(cardPlace_, cardScale_); }
  /// Does the same towards a point in content coordinates.
  void closeTowards(engine::Point, double scale);

  /// Returns the moving part, whose origin is the middle of the picture.
  engine::Group& panel() const { return *panel_; }

 private:
  std::shared_ptr<lib::ImageButton> addButton(const char* buttonName, const std::string& image, double overScale,
                                              std::function<void()> onRelease);
  void showButtons(bool);

  lib::Context& owner_;
  WorkExchange& exchange_;
  engine::TimerRef patience_;
  std::shared_ptr<engine::Group> panel_, buttons_, action_;
  std::shared_ptr<engine::DisplayObject> dimmer_, cover_;
  Thumbnails thumbnails_;  // its own, because the card's picture has too few pixels
  engine::Point cardPlace_;
  double cardScale_ = 1;
};

}  // namespace app
