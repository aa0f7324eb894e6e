/*
 * Shows a fish and a running total, and makes the number pulse at a catch. The constructor picks
 * the fish by `type_`, and `clear` depends on the same choice.
 */
#include "app/games/score.hpp"

#include "app/character/spine_animation.hpp"
#include "lib/app.hpp"
#include "lib/graphics/images.hpp"

namespace app {

Score::Score(lib::Context& ctx, int singleScore, Type type) : ctx_(ctx), singleScore_(singleScore), type_(type) {
  const auto& screen = lib::app().screen;
  setPosition(screen.r - 300, screen.t + 100);
  if (type_ == Type::penguin) {
    tag_ = lib::app().images->newImageRect(*this, "assets/images/scene/penguin/fish_score.png");
  } else {
    const auto swimming = add<SpineAnimation>("duck/duck_fish2");
    swimming->play(0, "swim", {.loop = true});
    swimming->setScale(1.5);
    tag_ = swimming;
  }
  // Left-aligned, so more digits grow away from the fish. For a fish 200 wide the text begins at
  // 110.
  score_ = add<engine::Text>(" X 0", 0.55 * tag_->contentWidth(), 0, engine::Font::app, 72);
  score_->setAlign(engine::Align::left);
}

void Score::totalAdd() {
  total_ += singleScore_;
  score_->setText(" X " + std::to_string(total_));
  ctx_.transMgr.to(*score_, {.time = 200, .xScale = 1.5, .yScale = 1.5});
  // The delay equals the first tween's time: the number grows until 200 ms and is back to size at
  // 400 ms.
  ctx_.transMgr.to(*score_, {.time = 200, .delay = 200, .xScale = 1, .yScale = 1});
}

void Score::clear() {
  if (type_ == Type::duck) tag_->remove();
}

}  // namespace app
