/*
 * Puts single pages and tools of the editor on a table, each in a scene of its own. onCreate lays
 * the table and the mat, calls the scene's build for the rest, and removes the loading screen
 * last. The photo, cut and colour scenes keep their opening step in a closure, which runs at once
 * and again from a round button. Photos and cut parts come back through callbacks and go to
 * present, which replaces the previous result. The cut canvas scene feeds itself: a finished cut
 * brings in the next sheet.
 */
#include "workshop.hpp"

#include "app/character/cut_part.hpp"
#include "app/character/draw_config.hpp"
#include "app/character/member_container.hpp"
#include "app/controls/widget_helper.hpp"
#include "app/painting/material.hpp"
#include "app/screens/editor/color/color_page.hpp"
#include "app/screens/editor/color/row_pickers.hpp"
#include "app/screens/editor/cut/cut_canvas.hpp"
#include "app/screens/editor/cut/cut_page.hpp"
#include "app/screens/editor/editor_sounds.hpp"
#include "app/screens/editor/photo/capture_manager.hpp"
#include "app/screens/loading.hpp"
#include "engine/run.hpp"
#include "lib/app.hpp"
#include "lib/graphics/debug_marks.hpp"
#include "lib/graphics/display_ext.hpp"
#include "lib/graphics/images.hpp"
#include "lib/graphics/shader.hpp"
#include "lib/touch/button.hpp"
#include "lib/touch/pinch_zoom_rotate.hpp"

namespace scenes {
namespace {

using engine::Point;

/// Lets something drop onto the table in place of what lay there.
void present(lib::Context& ctx, engine::Group& result,
             const std::vector<std::shared_ptr<engine::DisplayObject>>& made) {
  result.clear();
  double x = lib::app().screen.cx;
  // x is the middle of the next object. Two objects 200 wide land at 120 left and 120 right of the
  // screen's middle, which leaves a gap of 40 between them. A single object stays in the middle,
  // and an empty list never reaches front().
  if (made.size() > 1) x -= made.front()->contentWidth() / 2 + 20;
  result.name = "made";
  for (const auto& object : made) {
    lib::changeParent(*object, result);
    // The shift is a difference of world positions, so the place an object had before does not
    // matter. It is applied in the group's own coordinates, which holds while the group is neither
    // scaled nor turned.
    const Point way = Point{x, lib::app().screen.cy} - lib::getWorldPos(*object);
    object->translate(way.x, way.y);
    x += object->contentWidth() + 40;
    // This comes after the width has been read, because the object grows from a tenth of its size.
    ctx.transMgr.from(*object, {.time = 400, .easing = engine::Easing::outExpo, .xScale = 0.1, .yScale = 0.1});
  }
}

}  // namespace

void WorkshopScene::onCreate() {
  // Must be in place before build, whose pages and handlers play their sounds through this scene.
  sndMgr = std::make_unique<app::EditorSounds>();
  const auto& screen = lib::app().screen;
  const auto table = view().add<engine::Rectangle>(screen.cx, screen.cy, screen.rw, screen.rh);
  app::setMaterial(*table, "assets/images/scene/draw/table.jpg", screen.bounds());
  const auto mat = lib::app().images->newImageRect(view(), "assets/psd/cutting/images/mat.png");
  mat->setPosition(screen.cx, screen.cy);
  mat->setScale(1.67);
  // Runs after the table and the mat are in the view, so that what a scene adds lies above them.
  // If it throws, the loading screen is not taken away.
  build();
  app::Loading::destroy();
}

// Puts a plain manager in place of the editor's sounds instead of leaving the pointer empty. A
// subclass that overrides this has to call it too.
void WorkshopScene::onDestroy() { sndMgr = std::make_unique<lib::SoundManager>(); }

void WorkshopScene::addButton(const std::string& name, const std::string& image, Point place,
                              lib::Callback<> onRelease) {
  const auto button = lib::ui::newButton(
      {.image = "assets/" + image,
       .onEvent = app::WidgetHelper::tapThen(*this, [onRelease](lib::ImageButton&) { onRelease(); })});
  button->name = name;
  button->setPosition(place);
  view().insert(button);
}

std::shared_ptr<app::CombinationObject> WorkshopScene::addCharacter() {
  const auto document = app::CharacterDocument::load(info.character);
  if (!document) throw std::runtime_error("there is no character in " + info.character.folder);
  const auto character = view().add<app::CombinationObject>(*document, app::PartOptions{});
  lib::zoomObject(*character, {1000, 1300});
  // Measured after zoomObject, so that any shift from the scaling is made up for as well.
  const Point way = lib::app().screen.bounds().centre() - lib::getWorldPos(*character);
  character->translate(way.x, way.y);
  return character;
}

void PhotoScene::build() {
  // Added before any page, so results lie beneath the pages opened later.
  const auto result = view().add<engine::Group>();
  const auto open = [this, result] {
    // Each opening makes a new page, unlike the cut and colour scenes, which reuse one. Without a
    // type the cover is a circle.
    const auto page = view().add<app::Capture>(*this, info.type.empty() ? "circle" : info.type, [] {});
    page->registerCallBack(guard([this, result](const auto& picture) { present(*this, *result, {picture}); }));
    page->showMenu();
  };
  addButton("again", "psd/fixed_buttons/images/camera.png", {lib::app().screen.cx, lib::app().screen.b - 130}, open);
  open();
}

void CutScene::build() {
  const auto result = view().add<engine::Group>();
  // A name that stands for no part type makes value() throw, so the scene fails here and not at
  // the first cut.
  const auto type = app::partTypeNamed(info.type.empty() ? "face" : info.type).value();
  const auto page = std::make_shared<app::CutPage>(*this);
  page->listen<app::CutPage::Complete>([this, result](app::CutPage::Complete& cut) {
    std::vector<std::shared_ptr<engine::DisplayObject>> parts{cut.target};
    // Only some cuts have a twin; with one, present lays the two side by side.
    if (cut.twin) parts.push_back(cut.twin);
    present(*this, *result, parts);
  });
  // A plain pointer is enough, since the view keeps the page, and the button that holds this
  // closure is in the same view.
  const auto open = [page = page.get(), type] { page->startCut(type); };
  addButton("again", "psd/fixed_buttons/images/cut.png", {lib::app().screen.cx, lib::app().screen.b - 130}, open);
  // The page has to be in the view before open starts the first cut.
  view().insert(page);
  open();
}

void ColourScene::build() {
  // The character enters the view while the arguments are evaluated, and so lies beneath the page
  // that is inserted later.
  const auto page = std::make_shared<app::ColorPage>(*this, addCharacter());
  const auto open = [page = page.get()] { page->show(); };
  addButton("again", "psd/fixed_buttons/images/color.png", {lib::app().screen.cx, lib::app().screen.b - 130}, open);
  view().insert(page);
  open();
}

void PickerScene::build() {
  const auto owner = addCharacter();
  const auto& images = *lib::app().images;
  // Stays in use when the character has no eye with a thumbnail of its own. The loop below does
  // not stop at a find, so with several eyes the last match wins.
  std::string picture = "assets/thumbnails/eye/2_l_large.png";
  for (const app::PartRef& part : owner->parts()) {
    if (!part->members()) continue;
    for (const auto* eye : part->members()->getMembersByKey(app::PartType::eye))
      if (const std::string own = "assets/thumbnails/" + eye->spineName + "_large.png"; images.getImageInfo(own))
        picture = own;
  }
  const auto shadow = images.newBorderedImageRect(view(), picture, 32);
  shadow->setPosition(lib::app().screen.bounds().centre());
  lib::zoomObject(*shadow, {600, 600});
  lib::shader::apply(*shadow, lib::shader::filters::fast_blur,
                     {{"widthOffset", 3}, {"heightOffset", 3}, {"grey", 0.5}});
  lib::rangeDisplay(shadow->contentBounds());

  const auto page = std::make_shared<app::ColorPage>(*this, owner);
  view().insert(page);
  owner->setVisible(false);
  // The closure copies the shared pointers, which keeps shadow, owner and page alive until it
  // runs. The owner appears at once, while the shadow takes 300 ms to fade over it.
  timerMgr.setTimeout(2000, [=, this] {
    transMgr.to(*shadow, {.time = 300, .alpha = 0});
    owner->setVisible(true);
    page->show();
  });
}

void RowsScene::build() {
  const auto& screen = lib::app().screen;
  const auto character = addCharacter();
  // Moves the character up, away from the rows along the bottom edge.
  character->translate(0, -100);
  // The handlers below hold this reference, so the colorist must stay in place for as long as they
  // can be called.
  app::Colorist& colorist = colorist_.emplace(*this, character);

  const auto slider =
      std::make_shared<app::Slider>(app::Slider::Options{.top = "assets/images/scene/draw/scaleButton.png",
                                                         .bottom = "assets/images/scene/draw/scaleButtonBase.png",
                                                         .isHorizontal = true});
  const auto pens = view().add<app::rows::ColorPicker>(*this, colorist.brush(), slider);
  const auto papers = view().add<app::rows::MaterialPicker>(*this);
  papers->listen<app::rows::MaterialPicker::SetMaterial>(
      [&colorist](auto& event) { colorist.setMaterial(event.current); });
  // The listener hears only later choices, so the material that is chosen from the start is handed
  // over here.
  colorist.setMaterial(papers->getCurrent());

  // The closure takes a plain pointer because it belongs to a button of pens itself; a shared one
  // would make pens keep itself alive.
  lib::Component::add<lib::Button>(
      pens->hideBttn(), {.onPress = [this] { sndMgr->tap(); }, .onRelease = [pens = pens.get()] { pens->hide(); }});

  // This and the next closure switch between two modes: each puts the other's row away before it
  // readies the colorist. The paper mode makes pens invisible, so setVisible has to undo that
  // before show.
  const auto paint = [&colorist, pens, papers] {
    papers->hide();
    pens->setVisible(true);
    pens->show();
    colorist.prepareToDraw();
  };
  const auto paper = [&colorist, pens, papers] {
    pens->setVisible(false);
    papers->show();
    colorist.prepareToMaterial();
  };
  addButton("draw", "psd/fixed_buttons/images/color.png", {screen.r - 130, screen.t + 130}, paint);
  addButton("material", "images/scene/draw/buttons/add_cut_paper.png", {screen.r - 330, screen.t + 130}, paper);
  paint();
}

void CutCanvasScene::build() {
  // Pieces come second, so they stay above the sheets, even those added later.
  const auto sheets = view().add<engine::Group>(), pieces = view().add<engine::Group>();
  addSheet(*sheets, *pieces, 0);
}

// Builds one sheet and, once its cut is complete, calls itself for the next. The paper number only
// grows and is wrapped by the remainder: with 3 colours, number 4 takes the one at index 1.
void CutCanvasScene::addSheet(engine::Group& sheets, engine::Group& pieces, size_t paper) {
  const auto& screen = lib::app().screen;
  constexpr engine::Size size{1000, 1300};
  const std::string name = app::paperName(paper % app::DrawConfig::fillColors().size());
  const auto pattern = engine::run().textures->makeCanvas(size.width, size.height, screen.ratio);
  const auto print = std::make_shared<engine::Rectangle>(0, 0, size.width, size.height);
  app::setMaterial(*print, app::DrawConfig::getTexturePath(name),
                   engine::Bounds::around(screen.bounds().centre(), size));
  pattern->draw(print);

  const auto sheet = sheets.add<engine::Group>();
  sheet->setPosition(screen.bounds().centre());
  const auto canvas = std::make_shared<app::CutCanvas>(size.width, size.height, name);
  const auto shadow = lib::newSmoothRect(5, 9, size.width + 6, size.height + 6);
  shadow->setColor({0.2, 0.1, 0, 0.3});
  sheet->insert(shadow);
  const auto view = sheet->add<engine::Rectangle>(0, 0, size.width, size.height);
  // The paper and the canvas's texture are two inputs of one fill. The eraser effect combines
  // them, so a cut opens a hole to what lies behind, and the pattern itself is never changed.
  view->setFill(pattern, canvas->texture());
  view->setEffect(lib::shader::composites::eraser);
  const auto hint = lib::app().images->newImageRect(*sheet, "assets/images/scene/draw/cut_hint.png");
  sheet->insert(canvas);

  canvas->listen<app::CutCanvas::CanvasInvalidate>([hint](auto&) { hint->setVisible(false); });
  // Passes the squared length of the step, without a root: a step of 3 by 4 gives 25.
  canvas->listen<app::Draw>(
      [this](app::Draw& step) { app::editorSounds(*this).cut(step.dx * step.dx + step.dy * step.dy); });
  canvas->listen<app::DrawRelease>([this](auto&) { app::editorSounds(*this).stopCut(); });
  // The sheet is a plain pointer, since it holds the canvas and the canvas holds this handler. The
  // two groups are references that outlive build because the view keeps them.
  canvas->listen<app::CutSheet::CutComplete>([this, &sheets, &pieces, sheet = sheet.get(), paper](auto& cut) {
    app::editorSounds(*this).cutComplete();
    cut.piece->name = "piece";
    // In a group of its own the piece stays when its sheet is removed.
    pieces.insert(cut.piece);
    lib::Component::add<lib::PinchZoomRotate>(*cut.piece, {.scaleRange = {0.3, 3}});
    transMgr.to(*sheet, {.time = 300, .alpha = 0, .onComplete = [](auto& gone) { gone.remove(); }});
    addSheet(sheets, pieces, paper + 1);
  });
  // The sheet slides in from one screen width to the left, and drawing is switched on only at the
  // end, so no cut begins on a moving sheet.
  transMgr.from(*sheet, {.time = 300,
                         .easing = engine::Easing::outQuad,
                         .x = sheet->x() - screen.rw,
                         .onComplete = [canvas](auto&) { canvas->setDrawable(true); }});
}

}  // namespace scenes
