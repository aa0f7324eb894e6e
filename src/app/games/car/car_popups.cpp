#include "app/games/car/car_popups.hpp"

#include "app/games/car/race_view.hpp"
#include "engine/display/text.hpp"
#include "engine/run.hpp"
#include "lib/app.hpp"
#include "lib/files/data.hpp"
#include "lib/graphics/images.hpp"

namespace app {
namespace car_popups {

/// Writes the number of the road onto the popup's ribbon.
void addTitle(LayoutNode& layout) {
  const std::string text = "Level " + std::to_string(lib::app().config.game.current_level);
  const auto title = layout.getChild<engine::Group>("title")->add<engine::Text>(text, 0, 0, engine::Font::app, 80);
  title->setColor({1, 0.965, 0.902});
}

}  // namespace car_popups

RidePause::RidePause(lib::Context& ctx, const Calls& calls) : Pause(ctx, calls) {
  layout_->getChild<engine::Image>("edit")->setFill(
      engine::run().textures->load("assets/psd/car_pause/images/edit.png"));
}

// The gift.

GiftPopup::GiftPopup(lib::Context& ctx, const lib::Callback<>& onClosed) : LayoutPopup(ctx, "car_gift") {
  name = "carGift";
  showGift();
  addCloseButton(onClosed);
  frames_ = engine::run().events.listen<engine::FrameEvent>([light = layout_->getChild("light")](auto& frame) {
    constexpr double speed = 120;  // degrees a second
    light->rotate(speed * frame.delta / 1000);
  });
}

void GiftPopup::showGift() {
  const auto locked = Gifts::locked();
  if (locked.empty()) return;
  const auto place = layout_->getChild<engine::Group>("gift");
  const LayoutElement& room = infoOf(*place);
  const auto gift = lib::app().images->newImageRect(*place, locked.front().getBlockPath());
  gift->setScale(std::min({1., room.width / gift->width(), room.height / gift->height()}));
  // If it can't be noted, the child has seen an alert, and gets the gift again another time.
  std::ignore = Gifts::unlock(locked.front());
}

// The broken car.

FailPopup::FailPopup(lib::Context& ctx, const lib::Callback<>& editCall, const lib::Callback<>& restartCall)
    : LayoutPopup(ctx, "car_fail") {
  name = "carFail";
  car_popups::addTitle(*layout_);
  addWayOut("edit", editCall);
  addWayOut("replay", restartCall);
}

// The end of the road.

FinishPopup::FinishPopup(lib::Context& ctx, const CarSource& car, int starCount, const Calls& calls)
    : LayoutPopup(ctx, "car_finish") {
  name = "carFinish";
  car_popups::addTitle(*layout_);
  const auto window = layout_->getChild<engine::Group>("race");
  window->add<RaceView>(ctx, car, engine::Size{infoOf(*window).width, infoOf(*window).height});
  addWayOut("back", calls.backCall);
  addWayOut("edit", calls.editCall);
  addWayOut("replay", calls.restartCall);
  offerNextLevel(starCount, calls.nextCall);
}

void FinishPopup::offerNextLevel(int starCount, const lib::Callback<>& nextCall) {
  auto& game = lib::app().config.game;
  const auto next = layout_->getChild<engine::Image>("next");
  if (starCount < 3) return next->setColor({0.5, 0.5, 0.5});
  if (game.current_level == std::ssize(carLevels())) {
    // The other three take its room.
    next->setVisible(false);
    layout_->getChild("replay")->setX(next->x());
    layout_->getChild("edit")->setX((layout_->getChild("back")->x() + next->x()) / 2);
    return;
  }
  addWayOut("next", nextCall);
  if (game.current_level == game.openedLevelNum && lib::Data::save("level_open.data", game.openedLevelNum + 1))
    ++game.openedLevelNum;
}

FinishPanel::FinishPanel(lib::Context& ctx, const lib::Callback<>& homeCall, const lib::Callback<>& restartCall)
    : LayoutPopup(ctx, "car_finish_panel") {
  name = "carFinish";
  addWayOut("home", homeCall);
  addWayOut("restart", restartCall);
}

}  // namespace app
