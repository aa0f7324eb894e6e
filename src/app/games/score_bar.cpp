/*
 * Keeps a game's total and animates its gains. `addScore` puts a label into the caller's group,
 * sends it to the bar and passes the new total to `update`, which redraws the number and lets it
 * pulse.
 */
#include "app/games/score_bar.hpp"

#include "lib/app.hpp"
#include "lib/graphics/color.hpp"
#include "lib/graphics/images.hpp"

namespace app {

ScoreBar::ScoreBar(lib::Context& ctx, engine::Font font) : ctx_(ctx), font_(font) {
  name = "scoreBar";
  lib::app().images->newImageRect(*this, "assets/images/scene/game/score_plate.png")->setPosition(-130, 4);
  score_ = addNumber(*this, "0", 100);
  score_->name = "score";
  score_->setAlign(engine::Align::right);
}

std::shared_ptr<engine::Text> ScoreBar::addNumber(engine::Group& parent, const std::string& text, double size) const {
  const auto number = parent.add<engine::Text>(text, 0, 0, font_, size);
  number->setColor(lib::hexColor("#8A4B2A"));
  return number;
}

void ScoreBar::addScore(int score, engine::Point position, Group& parent) {
  if (score <= 0) return;
  const auto gain = parent.add<Group>();
  gain->name = "gain";
  gain->setPosition(position);
  lib::app().images->newImageRect(*gain, "assets/images/scene/game/score_star.png");
  addNumber(*gain, "+" + std::to_string(score), 48);
  // The bar and `parent` may have different coordinates, so the bar's origin goes over the
  // screen's into those of `parent`, where the label moves.
  const engine::Point goal = parent.toLocal(toContent({}));
  ctx_.transMgr.to(*gain, {.time = 800,
                           .easing = engine::Easing::outQuad,
                           .x = goal.x,
                           .y = goal.y,
                           .onComplete = [](DisplayObject& arrived) { arrived.remove(); }});
  // Does not wait for the flight: with a total of 40 and a gain of 5 the bar shows 45 while "+5"
  // is still on its way for 800 ms.
  update(total_ + score);
}

void ScoreBar::update(int newScore) {
  total_ = newScore;
  score_->setText(std::to_string(total_));
  ctx_.transMgr.to(*score_, {.time = 80, .xScale = 1.5, .yScale = 1.5});
  // Begins when the growing ends, at 80 ms, so the whole pulse takes 180 ms.
  ctx_.transMgr.to(*score_, {.time = 100, .delay = 80, .xScale = 1, .yScale = 1});
}

}  // namespace app
