/*
 * Lets the user try pens, brushes, sizes and papers on the head of a course character, which can
 * be zoomed, turned and swapped for the next one. The tool controls write their choice into bench_
 * and then call takeTool(), which applies the whole choice again to the brush, the surfaces, the
 * menus and the sample stroke. Painting and papering exclude each other: a non-empty bench_->paper
 * means that a touch lays paper, an empty one that it paints. nextHead() also ends in takeTool(),
 * so that a new head gets the current tool.
 */
#include "workbench.hpp"

#include <cmath>

#include "app/lib/spine_helper/combination_object.hpp"
#include "app/lib/spine_helper/member_container.hpp"
#include "app/model/course.hpp"
#include "engine/display/text.hpp"
#include "lib/app.hpp"
#include "lib/graphics/color.hpp"
#include "lib/graphics/display_ext.hpp"
#include "lib/graphics/images.hpp"
#include "lib/ui/component/button.hpp"
#include "lib/ui/component/slider.hpp"
#include "lib/ui/component/tap.hpp"
#include "lib/ui/views/dragable_scroll_view.hpp"

namespace scenes {
namespace workbench {

using app::DrawConfig;
using engine::Point;

// Height of the strip at the bottom that holds the papers. The pen columns end 20 above it and the
// lower sliders sit 90 above it, so a change here moves them too.
constexpr double trayHeight = 330;

std::shared_ptr<engine::Image> picture(engine::Group& parent, std::string_view file, Point place = {}) {
  auto image = lib::app().images->newImageRect(parent, "assets/images/scene/" + std::string(file));
  image->setPosition(place);
  return image;
}

void onPress(engine::DisplayObject& object, std::string name, std::function<void()> act) {
  object.name = std::move(name);
  lib::Component::add<lib::Button>(object, {.onPress = std::move(act), .overScale = 1});
}

}  // namespace workbench

using namespace workbench;

void WorkbenchScene::create(const std::any&) {
  const auto& screen = lib::app().screen;
  // A new Bench resets every choice. The callbacks reach it through this when they run, so they
  // don't hold on to an old one.
  bench_ = std::make_unique<Bench>();
  lib::addFullScreenBackground(view(), "assets/images/scene/draw/bg.jpg");
  bench_->turntable = view().add<engine::Group>();
  bench_->turntable->setPosition(screen.cx, screen.cy - 110);

  addPens();
  addBrushes();
  addPapers();
  const double low = screen.b - trayHeight - 90;
  // The middle of the slider leaves the size as it is: 0.5 gives 6^0 = 1, while 1 gives about 2.45
  // and 0 its inverse, about 0.41.
  addSlider("zoom", {screen.cx - 350, low}, [this](double at) { bench_->turntable->setScale(std::pow(6, at - 0.5)); });
  addSlider("turn", {screen.cx + 350, low}, [this](double at) { bench_->turntable->setRotation(360 * (at - 0.5)); });
  onPress(*picture(view(), "draw/buttons/reset_cut.png", {screen.cx, low}), "next-head", [this] {
    bench_->sndMgr->flip();
    nextHead();
  });
  // Has to come last, as takeTool() needs the pens, the brushes, the sample and the paper mark.
  nextHead();
}

void WorkbenchScene::addPens() {
  const auto& screen = lib::app().screen;
  const auto colors = DrawConfig::colors();
  // Rounded up, so the left column takes the odd pen: 7 colours make 4 rows, with pens 0 to 3 on
  // the left and 4 to 6 on the right.
  const int rows = int(colors.size() + 1) / 2;
  const double top = screen.t + 210, pitch = (screen.b - trayHeight - 20 - top) / rows;
  bench_->pens = view().add<engine::Group>();
  for (int i = 0; i < int(colors.size()); ++i) {
    const auto holder = bench_->pens->add<engine::Group>();
    holder->setPosition(i < rows ? screen.l : screen.r, top + pitch * (i % rows + 0.5));
    // The negative x scale mirrors the right column, so one and the same shift in takeTool()
    // slides the pens of both sides towards the middle.
    holder->setScale(i < rows ? 0.88 : -0.88, 0.88);
    // Must stay the first child of the holder, because takeTool() slides child 0. The holder
    // itself, with its touch area, stays in place.
    const auto pen = holder->add<engine::Group>();
    picture(*pen, "draw/brush_menu/" + std::string(colors[i].filename))->setColor(lib::hexColor(colors[i].color));
    if (!colors[i].eraserMode) {
      const auto mark = picture(*pen, "draw/brush_menu/selected.png");
      mark->setColor(lib::hexColor(colors[i].selectedColor));
      mark->name = "mark";
    }
    lib::newTouchArea(*holder, {0, -pitch / 2, 160, pitch / 2});
    onPress(*holder, colors[i].eraserMode ? "eraser" : "pen" + std::to_string(i + 1), [this, i] {
      bench_->sndMgr->tap();
      bench_->pen = i;
      bench_->paper.clear();
      takeTool();
    });
  }
}

void WorkbenchScene::addBrushes() {
  const auto& screen = lib::app().screen;
  const double y = screen.t + 110;
  bench_->brushes = view().add<engine::Group>();
  for (int i = 0; i < int(DrawConfig::brushes.size()); ++i) {
    const auto button = bench_->brushes->add<engine::Group>();
    button->setPosition(screen.cx - 650 + 165 * i, y);
    picture(*button, "draw/buttons/brush_base.png");
    picture(*button, "draw/buttons/" + std::string(DrawConfig::brushes[i].filename));
    onPress(*button, "brush" + std::to_string(i + 1), [this, i] {
      bench_->sndMgr->tap();
      bench_->preset = i;
      // With the eraser in hand takeTool() would ignore the brush just chosen, so the pen goes
      // back to the one a new Bench starts with.
      if (DrawConfig::colors()[bench_->pen].eraserMode) bench_->pen = Bench().pen;
      bench_->paper.clear();
      takeTool();
    });
  }
  addSlider("size", {screen.cx + 190, y + 20}, [this](double at) {
    // The middle of the slider means the normal size: 0.125 + 1.75 * 0.5 = 1.
    bench_->size = 0.125 + 1.75 * at;
    takeTool();
  });
  const auto card = picture(view(), "draw/thumbnail_bg.png", {screen.cx + 590, y});
  card->setScale(1.45);
  // The sample has a brush of its own, so takeTool() can alter colour and mode for show without
  // touching the one used on the head.
  bench_->sample = view().add<app::ShapeCanvas>(250, 160, std::make_shared<app::BaseBrush>());
  bench_->sample->setPosition(card->position());
}

void WorkbenchScene::addPapers() {
  const auto& screen = lib::app().screen;
  const Point middle{screen.cx, screen.b - trayHeight / 2};
  picture(view(), "draw/zhizuo-card02.png", middle)->setSize(screen.rw + 10, trayHeight + 16);
  const auto sheets = std::make_shared<engine::Group>();
  for (int i = 0; const std::string_view id : DrawConfig::fillColors()) {
    const auto sheet = sheets->add<engine::Group>();
    sheet->name = "paper" + std::to_string(i + 1);
    // Integer division fills the columns in pairs: sheet 5 goes to column 2, row 1, at (408, 140).
    sheet->setPosition(i / 2 * 204, i % 2 * 140);
    picture(*sheet, "draw/thumbnail_bg.png", {2, 3})->setColor({0.8, 0.72, 0.6});
    lib::app().images->newImageRect(*sheet, DrawConfig::getTexturePath("thumbnail/" + std::string(id)));
    // A raw pointer, since a shared one held by the sheet's own component would keep the sheet
    // alive for ever.
    lib::Component::add<lib::Tap>(*sheet, {.onTapEnded = [this, id, sheet = sheet.get()] {
      bench_->sndMgr->tap();
      bench_->paper = "large/" + std::string(id);
      sheet->insert(bench_->paperMark);
      takeTool();
    }});
    ++i;
  }
  // One mark serves all sheets and moves to the touched one. Until then it lies on none, but it
  // must exist, as takeTool() sets its visibility.
  bench_->paperMark = std::make_shared<engine::Rectangle>(0, 0, 184, 124);
  bench_->paperMark->name = "chosen";
  bench_->paperMark->setFilled(false);
  bench_->paperMark->setStroke(10, lib::hexColor("#e4572e"));

  const auto tray = view().add<lib::DragableScrollView>(
      lib::ScrollOptions{.width = screen.rw, .height = 284, .padding = {24, 24}, .dragDisabled = true});
  tray->setPosition(middle + Point{0, 12});
  tray->insertContent(sheets);
  tray->render();
  tray->roll(0, 1200);
}

void WorkbenchScene::addSlider(const std::string& name, Point place, std::function<void(double)> onMove) {
  constexpr double reach = 160;
  picture(view(), "draw/scaleButtonBase.png", place);
  view().add<engine::Text>(name, place.x, place.y - 84, engine::Font::app, 48)->setColor(lib::hexColor("#243063"));
  const auto thumb = picture(view(), "draw/scaleButton.png", place);
  thumb->name = name;
  // The region has no height, so the thumb moves sideways only. It starts in the middle, where the
  // formulas of the callers have their neutral value.
  lib::Component::add<lib::Slider>(*thumb, {.region = {place.x - reach, place.y, place.x + reach, place.y},
                                            .onControl = [onMove](lib::ControlEvent& event) { onMove(event.value); }});
}

void WorkbenchScene::nextHead() {
  const auto courses = app::allCourses();
  // Goes round from 1 to the last: with 4 courses 1, 2, 3, then 1 again. At least two courses are
  // needed, or the remainder would be taken by zero.
  bench_->course = bench_->course % (courses.size() - 1) + 1;  // the first is free building
  auto document = app::CharacterDocument::load(courses[bench_->course].source()).value();
  // With everything but the head removed, part 0 below is the head; the document has to contain
  // one.
  std::erase_if(document.info, [](auto& element) { return element.spineType != app::PartKind::head; });

  bench_->turntable->clear();
  const auto head = bench_->turntable->add<app::CombinationObject>(document, app::PartOptions{})->parts().at(0);
  head->name = "head";
  head->setPosition(0, 0);
  // The smaller ratio fits the head into 1200 by 1280 without distortion: 600 by 800 gives min(2,
  // 1.6) = 1.6.
  head->setScale(std::min(1200 / head->width(), 1280 / head->height()));
  head->setEyeBlinkable(true);

  // The old list points into the head just cleared away, so it has to be replaced before
  // takeTool() goes through it.
  bench_->surfaces = head->surfaces();
  head->members()->eachMember([&](app::CharacterPart& member) {
    for (app::PaperSurface* surface : member.surfaces())
      if (surface->canvas()) bench_->surfaces.push_back(surface);
  });
  for (app::PaperSurface* surface : bench_->surfaces) {
    surface->canvas()->setBrush(bench_->brush);
    surface->listen<engine::TouchEvent>([this, surface](engine::TouchEvent& touch) {
      // Paper is laid once per touch, at its start, and only inside the outline of the surface. In
      // other cases the handler returns false and leaves the touch unused.
      const bool papers = touch.phase == engine::TouchPhase::began && !bench_->paper.empty() &&
                          surface->polygonContains({touch.x, touch.y});
      if (papers) surface->changeMaterial(bench_->paper);
      return papers;
    });
  }
  takeTool();
}

void WorkbenchScene::takeTool() {
  auto& bench = *bench_;
  const bool paints = bench.paper.empty();
  const auto& pen = DrawConfig::colors()[bench.pen];
  bench.brush->loadPreset(app::brushPreset(pen.eraserMode ? "brushEraser" : DrawConfig::brushes[bench.preset].preset));
  // Size, mode and colour follow the preset, so the user's choice wins over whatever the preset
  // brings.
  bench.brush->setSizeScale(bench.size);
  bench.brush->mode = pen.eraserMode ? app::BrushMode::erase : app::BrushMode::draw;
  bench.brush->color = lib::hexColor(pen.color);
  for (app::PaperSurface* surface : bench.surfaces) surface->canvas()->setDrawable(paints);

  // Stops the moves of an earlier choice, which would otherwise pull the same pens and brushes to
  // their old places.
  bench.transMgr.cancelAll();
  const auto pop = engine::Easing::outExpo;
  for (int i = 0; i < bench.pens->count(); ++i) {
    auto& shown = static_cast<engine::Group&>(static_cast<engine::Group&>(bench.pens->child(i)).child(0));
    const bool chosen = paints && i == bench.pen;
    bench.transMgr.to(shown, {.time = 300, .easing = pop, .x = chosen ? 72 : 30});
    if (const auto mark = shown.find("mark")) mark->setVisible(chosen);
  }
  for (int i = 0; i < bench.brushes->count(); ++i) {
    const double scale = paints && !pen.eraserMode && i == bench.preset ? 1.45 : 1.05;
    bench.transMgr.to(bench.brushes->child(i), {.time = 300, .easing = pop, .xScale = scale, .yScale = scale});
  }
  bench.paperMark->setVisible(!paints);

  // Copies the values into the sample's own brush; shown refers to that copy, so the changes below
  // don't reach the head. An eraser stroke would leave nothing to see on the empty sample, so it
  // is drawn in a colour instead.
  auto& shown = *bench.sample->brush() = *bench.brush;
  shown.mode = app::BrushMode::draw;
  if (pen.eraserMode) shown.color = lib::hexColor("#f28ca0");
  bench.sample->clear();
  std::vector<Point> wave;
  // About one full wave, as x / 22 runs from -3.18 to 3.18. The points are worked out around the
  // sample's origin and converted, as drawShape() is given content coordinates.
  for (double x = -70; x <= 70; x += 10) wave.push_back(bench.sample->toContent({x, 18 * std::sin(x / 22)}));
  bench.sample->drawShape(wave);
}

}  // namespace scenes
