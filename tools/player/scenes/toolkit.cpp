#include "toolkit.hpp"

#include "app/controls/animation.hpp"
#include "app/controls/dot_pager.hpp"
#include "app/controls/slider.hpp"
#include "app/controls/widget_helper.hpp"
#include "app/popups/trans.hpp"
#include "app/screens/loading.hpp"
#include "app/works/course.hpp"
#include "lib/app.hpp"
#include "lib/controls/confirm_button.hpp"
#include "lib/controls/pager_slide_view.hpp"
#include "lib/controls/picker_view.hpp"
#include "lib/graphics/display_ext.hpp"
#include "lib/graphics/images.hpp"
#include "lib/time/slide_toggle.hpp"
#include "lib/touch/draggable.hpp"
#include "lib/touch/pinch_zoom_rotate.hpp"
#include "lib/touch/tap.hpp"
#include "lib/touch/tap_control.hpp"
#include "wall.hpp"

namespace scenes {
namespace {

using namespace engine;
using lib::Component;

constexpr double tableTop = 720, smallestFace = 0.7, largestFace = 1.3;

std::shared_ptr<Image> addPicture(Group& parent, const std::string& file, Point at = {}) {
  auto image = lib::app().images->newImageRect(parent, "assets/" + file + ".png");
  image->setPosition(at);
  return image;
}

template <class T>
std::shared_ptr<T> put(Group& parent, std::shared_ptr<T> object, const std::string& name, Point at) {
  parent.insert(object);
  object->name = name;
  object->setPosition(at);
  return object;
}

/// Returns a button's callback that sounds at the press and acts at the release.
lib::Callback<lib::ButtonEvent> onRelease(lib::Context& owner, lib::Callback<lib::ImageButton&> act) {
  return [&owner, act](lib::ButtonEvent event) {
    if (event.phase == lib::ButtonPhase::press)
      owner.sndMgr->tap();
    else
      act(event.target);
  };
}

/// A row of parts of one kind. A part that is dropped on the face sticks to it.
class PartRow : public lib::PickerView {
 public:
  PartRow(lib::Context& owner, std::string kind, int count, Group& table, Group& stickers)
      : owner_(owner), kind_(std::move(kind)), table_(table), stickers_(stickers) {
    initialize(count, {.list = {.width = lib::app().screen.rw, .height = 280, .padding = {50, 50}}, .draggable = true});
    picker->roll(500, 1000);
  }

 private:
  void onCellRender(int index) override {
    const std::string part = std::to_string(index) + (kind_ == "eye" ? "_l" : "");
    const auto cell = addPicture(*view, "thumbnails/" + kind_ + "/" + part, {index * 230.0, 0});
    cell->name = part;
    lib::zoomObject(*cell, {180, 170});
    Component::add<lib::Tap>(*cell, {.onTapEnded = [this](lib::Tap& tap) { wiggle(tap.target()); }});
  }
  void wiggle(DisplayObject& cell) {
    owner_.sndMgr->tap();
    cell.setRotation(25);
    owner_.transMgr.to(cell, {.easing = Easing::outElastic, .rotation = 0});
  }
  std::shared_ptr<DisplayObject> onNewItem(DisplayObject& cell) override {
    const auto part = addPicture(table_, "thumbnails/" + kind_ + "/" + cell.name + "_large");
    part->name = "part";
    return part;
  }
  bool onDragBegan(DisplayObject& part, TouchEvent&) override {
    lib::changeParent(part, table_);
    return true;
  }
  void onDragEnded(DisplayObject& part, TouchEvent&) override {
    if (stickers_.parent()->child(0).hit(lib::getWorldPos(part))) return lib::changeParent(part, stickers_);
    lib::removeAllEvent(part);
    owner_.transMgr.to(part, {.time = 200, .xScale = 0, .yScale = 0, .onComplete = [](auto& gone) { gone.remove(); }});
  }

  lib::Context& owner_;
  const std::string kind_;
  Group &table_, &stickers_;
};

}  // namespace

std::shared_ptr<lib::ImageButton> newWayTo(lib::Context& owner, const std::string& picture, const std::string& scene) {
  const auto leave = [&owner, scene](lib::ImageButton& button) {
    app::WidgetHelper::releaseAnimate(owner, button,
                                      [scene] { app::Loading::start([scene] { app::gotoScene({scene}); }); });
  };
  return lib::ui::newButton({.image = "assets/images/scene/common/" + picture, .onEvent = onRelease(owner, leave)});
}

void ToolkitScene::onCreate() {
  const auto& screen = lib::app().screen;
  addWall(view(), "large/9019");
  addWall(view(), "large/902", {screen.l, tableTop, screen.r, screen.b});
  addAlbum();
  addFace();
  addBin();
  const auto next = put(view(), newWayTo(*this, "next.png", "toolkit_night"), "next", {1380, 880});
  app::Animation::breath(*next->face, 1000, 0.04, &transMgr);
  addParts();
  app::Loading::destroy();
}

void ToolkitScene::addAlbum() {
  const auto& screen = lib::app().screen;
  auto courses = app::allCourses();
  std::erase_if(courses, [](auto& course) { return course.isFree(); });
  courses.resize(18);
  const auto grid = view().add<lib::PagerSlideView>(lib::PagerOptions{.width = screen.rw,
                                                                      .height = 560,
                                                                      .columns = 4,
                                                                      .recordNum = int(courses.size()),
                                                                      .paddings = {.cellW = 340, .cellH = 400},
                                                                      .lazyLoading = true});
  put(view(), grid, "album", {screen.cx, 330});
  grid->attachCellRender([this, courses](const lib::PagerSlideViewCell& cell) {
    const std::string portrait = "course/" + courses[cell.id - 1].key + "/thumb";
    const auto open = [this, portrait](lib::ImageButton& card) { showPortrait(portrait, lib::getWorldPos(card)); };
    const auto card = lib::ui::newGroupButton({.defaultList = {{"assets/psd/gallery/images/frame.png", 0.62}},
                                               .canMoved = true,
                                               .onEvent = onRelease(*this, open)});
    card->name = "card" + std::to_string(cell.id);
    card->setRotation(cell.id % 2 ? -2 : 2);
    lib::zoomObject(*addPicture(*card->face, portrait), {280, 320});
    return card;
  });
  const auto dots = put(view(), std::make_shared<app::DotPager>(), "dots", {screen.cx - 40, 630});
  dots->follow(*grid);
  grid->addFlipListener([this] { sndMgr->flip(); });
  grid->render();
}

void ToolkitScene::showPortrait(const std::string& picture, Point from) {
  const auto popup = put(view(), std::make_shared<app::Trans>(*this), "popup", {});
  lib::addDimmer(*popup);
  const auto panel = put(*popup, std::make_shared<Group>(), "panel", {768, 1024});
  addPicture(*panel, "psd/show/images/panel");
  lib::zoomObject(*addPicture(*panel, picture, {0, 90}), {800, 950});
  const auto close = [&popup = *popup] { popup.onClose([&popup] { popup.remove(); }); };
  put(*panel, lib::ui::newButton({.image = "assets/psd/help/images/close.png", .onEvent = onRelease(*this, close)}),
      "close", {500, -700});
  popup->extend(panel);
  popup->popup({.from = from, .scale = 0.2});
}

void ToolkitScene::addFace() {
  const double middle = (tableTop + lib::app().screen.b - 530) / 2;  // between the table's edge and the tabs
  const auto face = put(view(), std::make_shared<Group>(), "face", {768, middle});
  addPicture(*face, "thumbnails/face/1_large")->setScale(1.15);
  stickers_ = face->add<Group>();

  const auto slider = view().add<app::Slider>(app::Slider::Options{
      .top = "assets/images/scene/draw/scaleButton.png", .bottom = "assets/images/scene/draw/buttons/sizeBase2.png"});
  put(view(), slider, "slider", {156, middle + 190});
  slider->onMove = [face](auto& moved) { face->setScale(std::lerp(largestFace, smallestFace, moved.value())); };
  slider->setSliderValue(0.5);
  const auto follow = [face, slider] {
    slider->setSliderValue((largestFace - face->xScale()) / (largestFace - smallestFace));
  };
  Component::add<lib::PinchZoomRotate>(*face,
                                       {.scaleRange = {smallestFace, largestFace}, .move = false, .onScaled = follow});
}

void ToolkitScene::addBin() {
  const auto bin = lib::widget::newNeedToConfirmButton2(*this, {.time = 2000,
                                                                .img = "assets/psd/gallery/images/btn-del1.png",
                                                                .imgConfirm = "assets/images/scene/common/confirm1.png",
                                                                .onComfirm = [this] { stickers_.lock()->clear(); }});
  put(view(), bin, "bin", {156, 880});
  bin->button(2).name = "sure";
}

void ToolkitScene::addParts() {
  const auto& screen = lib::app().screen;
  const double rowY = screen.b - 140;
  const auto tabs = put(view(), std::make_shared<Group>(), "tabs", {});
  const auto shelf = addPicture(view(), "images/scene/draw/zhizuo-card02", {screen.cx, screen.b - 160});
  shelf->setSize(screen.rw + 10, shelf->height());
  tabs->setPosition(screen.cx, shelf->contentBounds().yMin - 46);  // their feet stay behind the shelf
  const auto rows = view().add<Group>(), table = view().add<Group>();
  for (const auto& [kind, count] :
       {std::pair<std::string, int>{"eye", 11}, {"nose", 10}, {"mouth", 13}, {"glasses", 6}}) {
    const auto tab = put(*tabs, std::make_shared<Group>(), kind, {(tabs->count() - 1.5) * 230, 0});
    addPicture(*tab, "images/scene/draw/tab")->setYScale(-1.3);
    lib::zoomObject(*addPicture(*tab, "images/scene/draw/" + kind, {0, -10}), {170, 100});
    put(*rows, std::make_shared<PartRow>(*this, kind, count, *table, *stickers_.lock()), kind + "_row",
        {screen.cx, rowY + 300});
  }

  const auto open = [this, rows, rowY](lib::TabChoice choice) {
    if (!choice.byCode) sndMgr->tap();
    transMgr.to(choice.tab, {.time = 150, .y = -18});
    lib::objectTransIn(*rows->find(choice.tab.name + "_row"), {.y = rowY, .transMgr = &transMgr});
  };
  const auto shut = [this, rows, rowY](lib::TabChoice other) {
    transMgr.to(other.tab, {.time = 150, .y = 0});
    lib::objectTransOut(*rows->find(other.tab.name + "_row"), {.y = rowY + 300, .transMgr = &transMgr});
  };
  Component::add<lib::TapControl>(*tabs, {.onTriggered = open, .otherTabsCall = shut});
}

void ToolkitNightScene::onCreate() {
  const auto& screen = lib::app().screen;
  addWall(view(), "large/102");
  const auto star = addPicture(view(), "psd/show/images/star-full", {screen.cx, screen.cy});
  star->name = "star";
  star->setScale(2);
  const auto flyHome = [this, home = star->position()](lib::DragEvent& drag) {
    transMgr.to(*drag.target, {.time = 800, .easing = Easing::outElastic, .x = home.x, .y = home.y});
  };
  Component::add<lib::Draggable>(*star, {.onBegan = [this](lib::DragEvent& drag) { transMgr.cancel(*drag.target); },
                                         .onEnded = flyHome,
                                         .onCancelled = flyHome});
  put(view(), newWayTo(*this, "back.png", "toolkit"), "back", {screen.l + 156, screen.t + 156});
  put(view(), newWayTo(*this, "next.png", "toolkit_pages"), "next", {screen.r - 156, screen.t + 156});
  app::Loading::destroy();
}

}  // namespace scenes
