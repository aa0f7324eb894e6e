/*
 * Builds two scenes whose paper surfaces react to touch. In the first, a column of thumbnails
 * picks the part on the easel, and a touch on a surface gives it and its linked surfaces the
 * current pen's colour. In the second, the surfaces of a character swap their material for a
 * random paper. Both hand their surfaces a callback through prepareToFill() and take the loading
 * screen away once everything stands. The first scene needs its easel before show() runs, and its
 * pens before a surface is touched.
 */
#include "colouring.hpp"

#include "app/character/draw_config.hpp"
#include "app/character/member_container.hpp"
#include "app/character/paper_surface.hpp"
#include "app/painting/material.hpp"
#include "app/screens/editor/editor_sounds.hpp"
#include "app/screens/loading.hpp"
#include "engine/display/text.hpp"
#include "lib/app.hpp"
#include "lib/controls/dragable_scroll_view.hpp"
#include "lib/controls/image_button.hpp"
#include "lib/core/random.hpp"
#include "lib/graphics/display_ext.hpp"
#include "lib/graphics/images.hpp"
#include "lib/touch/tap.hpp"
#include "toolkit.hpp"
#include "wall.hpp"

namespace scenes {
namespace {

using namespace engine;

/// Lets an object jump a little at a touch.
void pop(lib::Context& ctx, DisplayObject& object, double scale) {
  // Ends the tween of an earlier touch, which would otherwise go on writing the scale. The jump
  // starts from the resting scale and not from the current one, so quick touches don't add up: at
  // 0.5 it starts at 0.53 and returns to 0.5.
  ctx.transMgr.cancel(object);
  object.setScale(scale * 1.06);
  ctx.transMgr.to(object, {.time = 250, .easing = Easing::outQuad, .xScale = scale, .yScale = scale});
}

}  // namespace

void ColourPartScene::onCreate() {
  sndMgr = std::make_unique<app::EditorSounds>();
  addWall(view(), "large/1060");
  // Added before the pens and the column, so the parts that show() puts into this group later stay
  // beneath them.
  easel_ = view().add<Group>();
  easel_->setPosition(740, 1120);
  pens_ = view().add<app::ColorPicker>(*this, std::make_shared<app::BaseBrush>(), 9);
  addNames();
  const auto back = newWayTo(*this, "back.png", app::SceneInfo::home().name);
  back->setPosition(lib::app().screen.r - 100, lib::app().screen.t + 100);
  view().insert(back);
  // The list must hold at least one part, since front() has nothing to return from an empty one.
  show(app::drawConfig().partsList("test").front());
  app::Loading::destroy();
}

void ColourPartScene::onDestroy() {
  easel_ = nullptr;
  pens_ = nullptr;
  // Leaves a plain manager behind, so sndMgr still points to one after the editor's sounds are
  // gone.
  sndMgr = std::make_unique<lib::SoundManager>();
}

void ColourPartScene::addNames() {
  constexpr Size card{230, 230};
  const auto column = std::make_shared<Group>();
  for (double y = 0; const std::string& part : app::drawConfig().partsList("test")) {
    const auto cell = column->add<Group>();
    cell->name = part.substr(0, part.find('/')) + part.substr(part.find('/') + 1);
    cell->setY(y);
    y += card.height + 20;
    cell->add<Rectangle>(0, 0, card.width, card.height)->setColor({1, 1, 1, 0.8});
    const auto picture = lib::app().images->newImageRect(*cell, "assets/thumbnails/" + part + ".png");
    lib::zoomObject(*picture, {190, 160}, lib::Fit::clamp);
    picture->setY(-20);
    cell->add<Text>(part, 0, 90, Font::app, 30)->setColor({0.23, 0.16, 0.15});
    // The name is copied into the handler, because `part` refers to the loop's element and the tap
    // comes long after the loop.
    lib::Component::add<lib::Tap>(*cell, {.onTapEnded = [this, part] {
      sndMgr->tap();
      show(part);
    }});
  }
  const auto& screen = lib::app().screen;
  const double top = screen.t + 300, height = screen.b - top;
  const auto list = view().add<lib::DragableScrollView>(lib::ScrollOptions{.width = card.width,
                                                                           .height = height,
                                                                           .direction = lib::Direction::vertical,
                                                                           .padding = {20, 20},
                                                                           .dragDisabled = true});
  list->insertContent(column);
  list->render();
  // The position is the middle of the list. With a width of 230 it lies 135 from the right edge,
  // which leaves a gap of 20.
  list->setPosition(screen.r - card.width / 2 - 20, top + height / 2);
}

void ColourPartScene::show(const std::string& name) {
  if (easel_->name == name) return;  // the part that is shown keeps its colours
  // The easel's name is the record of what it shows, so it has to change together with its
  // content.
  easel_->name = name;
  easel_->clear();
  const auto part = easel_->add<app::SpineColorObject>(name);
  // Must come before the surfaces are prepared: their callbacks keep the fitted scale, to which
  // pop() returns the part.
  lib::zoomObject(*part, {780, 1100});
  part->translateTo({});
  part->setDropShadowVisible(true);
  for (app::PaperSurface* surface : part->surfaces())
    surface->prepareToFill([this, &part = *part, scale = part->xScale()](app::PaperSurface& touched) {
      // Read at the moment of the touch, so a pen that was chosen after the part appeared counts.
      const std::string pen = pens_->getCurrentColor().hex;
      touched.setColor(pen);
      for (app::PaperSurface* linked : part.findLinkedObjects(touched)) linked->setColor(pen);
      app::editorSounds(*this).blockPlace();
      pop(*this, part, scale);
    });
}

void PapersScene::onCreate() {
  addWall(view(), "large/1060");
  const auto document = app::CharacterDocument::load(info);
  if (!document) throw Error("There is no character in " + info.folder);
  const auto character = view().add<app::CombinationObject>(*document, app::PartOptions{});
  lib::zoomObject(*character, {1300, 1700});
  // Fitting comes first, then the shift from the present world position to the middle of the
  // screen. The shift is added to a local position, so the view must have no scale or rotation of
  // its own.
  character->setPosition(character->position() + lib::app().screen.bounds().centre() - lib::getWorldPos(*character));
  const auto prepare = [this](app::CharacterPart& part) {
    for (app::PaperSurface* surface : part.surfaces())
      surface->prepareToFill([this](app::PaperSurface& touched) { change(touched); });
  };
  for (const auto& part : character->parts()) {
    prepare(*part);
    part->setEyeBlinkable(true);
    // Members have surfaces of their own that need the same callback. The pointer is null for a
    // part without them.
    if (part->members()) part->members()->eachMember(prepare);
  }
  app::Loading::destroy();
}

void PapersScene::change(app::PaperSurface& surface) {
  const auto papers = app::DrawConfig::fillColors();
  // The upper bound is included, hence the - 1: with 12 papers the index runs from 0 to 11. The
  // same paper can come up twice in a row.
  surface.changeMaterial("large/" + std::string(papers[lib::randomInt(0, int(papers.size()) - 1)]));
  sndMgr->tap();
  // Only the touched surface jumps here, not the whole part, and its view is taken to rest at
  // scale 1.
  pop(*this, *surface.view(), 1);
}

}  // namespace scenes
