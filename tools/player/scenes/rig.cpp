/*
 * Lets a finger rearrange a character that otherwise dances, by swapping two forms kept in one
 * Visit. stand() builds loose parts from the document, and dance() writes their places back into
 * it before turning them into an animated figure. A touch therefore runs stand(), moves a part,
 * then runs dance().
 */
#include "rig.hpp"

#include <algorithm>
#include <ranges>

#include "app/character/character_writer.hpp"
#include "app/screens/loading.hpp"
#include "lib/app.hpp"
#include "wall.hpp"

namespace scenes {

using engine::Point, engine::TouchPhase;

void RigScene::onCreate() {
  auto& visit = visit_.emplace();
  addWall(view(), "large/3");
  visit.document = app::CharacterDocument::load(info).value_or(app::CharacterDocument{});
  // This first standing figure serves to measure the parts; the second is built from the shifted
  // ones.
  stand();
  // The middle of the parts becomes that of the group, so that they stay where they are in the next one.
  const engine::Bounds box = visit.role->localBounds();
  const Point middle = box.centre();
  // The smaller ratio fits both sides: a box of 500 by 1000 gives 2 and 1.25, so 1.25. Without any
  // height the scale stays 1.
  if (box.height() > 0) visit.scale = std::min(1000 / box.width(), 1250 / box.height());
  for (auto& part : visit.document.info) part.transform.position = part.transform.position - middle;
  stand();
  dance();
  view().listen<engine::TouchEvent>([this](auto& touch) {
    onTouch(touch);
    return true;
  });
  app::Loading::destroy();
}

void RigScene::onTouch(const engine::TouchEvent& touch) {
  auto& visit = *visit_;
  if (touch.phase == TouchPhase::began) {
    if (visit.grip.id()) return;
    visit.grip.take(view(), touch);
    stand();
    // The loop runs to its end, so where parts overlap, the last match is held.
    for (const app::PartRef& part : visit.role->parts())
      if (part->shapeContains(touch.point())) visit.held = part;
  } else if (visit.grip.follows(touch)) {
    const Point way = visit.grip.step(touch, *visit.role);
    if (visit.held) visit.held->translate(way.x, way.y);
    if (touch.endsTouch()) dance();
  }
}

void RigScene::stand() {
  auto& visit = *visit_;
  const auto& screen = lib::app().screen;
  if (visit.dancer) visit.dancer->remove();
  if (visit.role) visit.role->remove();
  visit.role = view().add<app::CombinationObject>(visit.document, app::PartOptions{.paintSource = info});
  visit.role->setPosition(screen.cx, screen.cy);
  visit.role->setScale(visit.scale);
}

void RigScene::dance() {
  auto& visit = *visit_;
  visit.held = nullptr;
  visit.document = app::toData(*visit.role);
  visit.document.source = info;
  // The centre must be read before the exchange below, which leaves role null.
  const Point middle = visit.role->contentBounds().centre();
  visit.dancer = view().add<app::SpineMonster>(std::exchange(visit.role, nullptr));
  visit.dancer->setPosition(middle);
  visit.dancer->playMgr().debug();
  const auto& dances = visit.dancer->spine().file->data->animations;
  visit.dancer->playAnim(dances[visit.dance++ % dances.size()]->name, {.loop = true});
}

}  // namespace scenes
