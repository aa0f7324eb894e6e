#include "app/screens/result/game_entry_card.hpp"

#include <algorithm>
#include <array>
#include <cmath>

#include "lib/app.hpp"
#include "lib/sound/sound_list.hpp"

namespace app {
namespace result_card {

constexpr int mostStars = 5;
constexpr std::array buttons{"back", "edit", "game"};

std::string star(int number) { return "stars" + std::to_string(number); }

}  // namespace result_card

int starsForScore(std::optional<double> score) {
  if (!score) return 0;
  if (*score >= 98) return result_card::mostStars;
  return std::clamp<int>(std::lround(*score / 20), 1, result_card::mostStars - 1);
}

GameEntryCard::GameEntryCard(lib::Context& ctx, const CharacterSource& character, int starNum, const CardExits& exits)
    : CharacterCard(ctx, {.layoutName = "show", .backdrop = Backdrop::clear, .actions = {"greeting1"}}, character),
      starNum_(starNum) {
  name = "result";
  addExits(exits);
  for (int number = 1; number <= result_card::mostStars; ++number)
    layout_->getChild(result_card::star(number))->setVisible(starNum > 0);
  for (const char* button : result_card::buttons) layout_->getChild(button)->setAlpha(starNum > 0 ? 0 : 1);
}

void GameEntryCard::starAnimation() {
  if (starNum_ == 0) greet();
  for (int number = 1; number <= starNum_; ++number) dropStar(number);
}

void GameEntryCard::dropStar(int number) {
  constexpr double time = 300;
  DisplayObject& full = *layout_->getChild(result_card::star(number) + "/full");
  const double size = full.xScale();
  const auto appear = [&full, size, number] {
    full.setScale(2 * size);
    full.setVisible(true);
    constexpr double climb[] = {1, 9. / 8, 5. / 4, 3. / 2, 2};  // do re mi so do
    if (const auto ring = lib::app().sounds->play("play_star")) ring->setSpeed(climb[number - 1]);
  };
  const auto land = [this, number](auto&) {
    layout_->getChild(result_card::star(number) + "/empty")->setVisible(false);
    if (number < starNum_) return;
    greet();
    showButtons();
  };
  ctx_.transMgr.to(full, {.time = time,
                          .delay = (number - 1) * time,
                          .easing = engine::Easing::outExpo,
                          .xScale = size,
                          .yScale = size,
                          .onStart = appear,
                          .onComplete = land});
}

void GameEntryCard::showButtons() {
  for (const char* button : result_card::buttons)
    ctx_.transMgr.to(*layout_->getChild(button), {.time = 300, .alpha = 1});
}

}  // namespace app
