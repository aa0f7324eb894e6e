#include "levels/mini_games/toy_picker.hpp"

#include <algorithm>
#include <filesystem>

#include "engine/display/shapes.hpp"
#include "lib/app.hpp"
#include "lib/graphics/display_ext.hpp"
#include "lib/graphics/images.hpp"

namespace levels {
namespace {

const std::string cardBase = "assets/images/scene/game/match/card-base.png";

/// The number of the thing that was pulled out of the strip.
struct ToyNumber {
  int index = 0;
};

}  // namespace

void ToyPicker::build(int count) {
  constexpr double gap = 50, margin = 100;  // between two cells, and of all cells in the strip
  const auto strip = lib::app().images->newImageRect(*this, "assets/images/scene/game/match/diban.png");
  strip->setX(-15);
  double width = 0;
  for (int index = 0; index < count; ++index) {
    const ObjectRef cell = addCell(*view, index);
    cell->setX(width + cell->contentWidth() / 2);
    width += cell->contentWidth() + gap;
    cells_.push_back({cell});
  }
  const double most = strip->width() - margin;
  initialize(0, {.list = {.width = std::min(width, most), .scrollDisabled = width <= most}, .draggable = true});
  picker->roll(500, 1000);
  const auto& screen = lib::app().screen;
  setPosition(screen.cx, screen.b - height() / 2 + 20);
}

void ToyPicker::setFull(int index, bool full) {
  cells_[index].isFull = full;
  showFull(*cells_[index].object, full);
}

ObjectRef ToyPicker::onNewItem(engine::DisplayObject& object) {
  const auto cell = std::ranges::find(cells_, &object, [](auto& one) { return one.object.get(); });
  if (cell == cells_.end() || !cell->isFull) return nullptr;
  const int index = int(cell - cells_.begin());
  const ObjectRef copy = addCopy(*game_.view, index);
  copy->data<ToyNumber>().index = index;
  return copy;
}

bool ToyPicker::onDragBegan(engine::DisplayObject& copy, engine::TouchEvent&) {
  setFull(copy.data<ToyNumber>().index, false);
  game_.sounds.selectBlock();
  return true;
}

void ToyPicker::onDragEnded(engine::DisplayObject& copy, engine::TouchEvent&) {
  lib::setTouchHandler(copy, {});
  const int index = copy.data<ToyNumber>().index;
  const engine::Point dropped = lib::getWorldPos(copy);
  const auto landing = land(index, dropped);
  if (!landing) soundMiss(dropped);
  const engine::Point end = game_.view->toLocal(landing ? landing->at : lib::getWorldPos(*cells_[index].object));
  engine::TweenOptions glide{.time = landing ? 200. : 300., .easing = engine::Easing::outQuad, .x = end.x, .y = end.y};
  if (landing && landing->width) {
    glide.xScale = glide.yScale = copy.xScale() * *landing->width / copy.contentWidth();
    glide.alpha = 0;
  }
  glide.onComplete = [this, index, landing](engine::DisplayObject& arrived) {
    arrived.remove();
    if (!landing || landing->refills) setFull(index, true);
    if (landing) landing->onLanded();
  };
  game_.transMgr.to(copy, std::move(glide));
}

// Cards.

ObjectRef CardPicker::addCell(engine::Group& parent, int index) {
  const auto cell = parent.add<engine::Group>();
  lib::app().images->newImageRect(*cell, cardBase);
  const auto picture = addCopy(*cell, index);
  cell->name = std::exchange(picture->name, "picture");
  return cell;
}

ObjectRef CardPicker::addCopy(engine::Group& parent, int index) {
  constexpr double margin = 80;  // of the picture on the card
  const engine::Size card = *lib::app().images->getImageInfo(cardBase);
  const auto picture = lib::app().images->newImageRect(parent, cards_[index].picture);
  picture->setScale(
      lib::getObjectScaleValue({picture->width(), picture->height()}, {card.width - margin, card.height - margin}).x);
  picture->name = std::filesystem::path(cards_[index].picture).stem();
  return picture;
}

void CardPicker::showFull(engine::DisplayObject& cell, bool full) {
  static_cast<engine::Group&>(cell).find("picture")->setVisible(full);
}

std::optional<ToyPicker::Landing> CardPicker::land(int index, engine::Point dropped) {
  const auto landing = cards_[index].land ? cards_[index].land(dropped) : std::nullopt;
  if (landing) {
    game_.sounds.placeBlock();
    game_.sounds.play("right1");
  }
  return landing;
}

void CardPicker::soundMiss(engine::Point dropped) {
  const bool isOverPlace = std::ranges::any_of(
      game_.objects, [&](auto& place) { return !place->removed() && place->contentBounds().contains(dropped); });
  game_.sounds.play(isOverPlace ? "wrong1" : "drop_block");
}

}  // namespace levels
