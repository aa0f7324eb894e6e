#include "app/screens/editor/reference_diagram.hpp"

#include <cstdio>

#include "app/character/draw_config.hpp"
#include "app/character/member_container.hpp"
#include "engine/display/text.hpp"
#include "engine/touch/touch.hpp"
#include "lib/app.hpp"
#include "lib/graphics/display_ext.hpp"
#include "lib/graphics/images.hpp"

namespace app {
namespace reference_diagram {

constexpr double restingScale = 1.25, enlargedScale = 2;
constexpr double moveTime = 300, fadeTime = 200;

/// The card grows from its top left corner.
engine::Point cardCentre(engine::Size size, double scale) {
  const lib::ScreenBox& screen = lib::app().screen;
  return {screen.l + 10 + size.width * scale / 2, screen.t + 180 + size.height * scale / 2};
}

}  // namespace reference_diagram

ReferenceDiagram::ReferenceDiagram(const CharacterDocument& course, const engine::Group& build)
    : build_(build), card_(build.parent()->add<engine::Group>()) {
  using namespace reference_diagram;
  card_->name = "referencePicture";
  const auto base = lib::app().images->newImageRect(*card_, "assets/images/scene/draw/referenceBase.png");
  cardSize_ = {base->width(), base->height()};
  addModel(course, {cardSize_.width - 50, cardSize_.height - 50});
  if (lib::app().config.testMode) addScoreText();

  card_->setScale(restingScale);
  card_->setPosition(card_->parent()->toLocal(cardCentre(cardSize_, restingScale)));
  card_->listen<engine::TouchEvent>(ctx_.guard([this](engine::TouchEvent& touch) {
    if (touch.phase == engine::TouchPhase::began && touch.time - tappedAt_ >= moveTime) {
      tappedAt_ = touch.time;
      onTap();
    }
    return true;
  }));
}

void ReferenceDiagram::addModel(const CharacterDocument& course, engine::Size room) {
  model_ = std::make_shared<CombinationObject>(
      course, PartOptions{.noCanvas = true, .noColor = true, .noEyeShadow = true, .useThumb = true});
  model_->setScale(drawConfig().roleScale / model_->roleScale);
  modelInformation_ = collectInformation(*model_, model_->roleScale);
  if (model_->count() == 0) return;

  lib::zoomObject(*model_, room);
  model_->setPosition(lib::getWorldPos(*model_) * -1);
  card_->insert(model_);
  for (const auto& part : model_->parts()) {
    if (part->isFace())
      head_ = part;
    else
      part->setAlpha(0);
  }
  if (!head_) return;

  head_->centering();
  headOnBody_ = {head_->position(), head_->xScale()};
  headAlone_ = {model_->localBounds().centre(), head_->xScale() * lib::getObjectScaleValue(*head_, room).x};
  head_->setPosition(headAlone_.position);
  head_->setScale(headAlone_.scale);
  head_->members()->eachMember([](CharacterPart& member) { member.setAlpha(0); });
}

void ReferenceDiagram::addScoreText() {
  const auto text = card_->add<engine::Text>("0", 0, 0, engine::Font::system, 60);
  text->setColor({0.157, 0.835, 0.835, 0.7});
  ctx_.timerMgr.setInterval(1000, [this, text] {
    char score[16];
    std::snprintf(score, sizeof score, "%g", std::floor(calculateScore() * 100) / 100);
    text->setText(score);
  });
}

double ReferenceDiagram::calculateScore() const { return debugScore(modelInformation_, collectInformation(build_)); }

void ReferenceDiagram::prepareTo(Step step, bool animated) {
  using namespace reference_diagram;
  const double time = animated ? moveTime : 0;
  step_ = step;
  stackCard();
  showTorso(step == Step::combine, time);
  if (!head_) return;
  showMembers(step, animated ? fadeTime : 0);
  const auto [position, scale] = step == Step::combine ? headOnBody_ : headAlone_;
  ctx_.transMgr.cancel(*head_);
  ctx_.transMgr.to(*head_, {.time = time, .x = position.x, .y = position.y, .xScale = scale, .yScale = scale});
}

void ReferenceDiagram::showMembers(Step step, double time) {
  head_->members()->eachMember([&](CharacterPart& member) {
    const bool shown = step >= (isAttachment(member.type) ? Step::attach : Step::build);
    ctx_.transMgr.cancel(member);
    ctx_.transMgr.to(member, {.time = time, .alpha = shown ? 1 : 0});
  });
}

void ReferenceDiagram::showTorso(bool visible, double time) {
  for (const auto& part : model_->parts()) {
    if (part->isFace()) continue;
    part->setVisible(visible);
    ctx_.transMgr.cancel(*part);
    ctx_.transMgr.to(*part, {.time = time, .alpha = visible ? 1 : 0});
  }
}

void ReferenceDiagram::onTap() {
  enlarged_ = !enlarged_;
  if (enlarged_) stackCard();
  moveCard();
  ctx_.timerMgr.clearTimer(shrinking_);
  if (enlarged_) shrinking_ = ctx_.timerMgr.setTimeout(2000, [this] { onTap(); });
}

void ReferenceDiagram::hide() {
  if (!std::exchange(hidden_, true)) moveCard();
}

void ReferenceDiagram::show() {
  if (std::exchange(hidden_, false)) moveCard();
}

void ReferenceDiagram::moveCard() {
  using namespace reference_diagram;
  const double scale = enlarged_ ? enlargedScale : restingScale;
  engine::Point centre = cardCentre(cardSize_, scale);
  if (hidden_) centre.x = lib::app().screen.l - 0.55 * cardSize_.width * scale;
  const engine::Point to = card_->parent()->toLocal(centre);
  ctx_.transMgr.cancel(*card_);
  ctx_.transMgr.to(*card_, {.time = moveTime,
                            .easing = engine::Easing::outQuad,
                            .x = to.x,
                            .y = to.y,
                            .xScale = scale,
                            .yScale = scale,
                            .onComplete = [this](auto&) { stackCard(); }});
}

void ReferenceDiagram::stackCard() {
  if (step_ == Step::combine && !enlarged_)
    build_.parent()->insertBelow(build_, card_);
  else
    toFront();
}

}  // namespace app
