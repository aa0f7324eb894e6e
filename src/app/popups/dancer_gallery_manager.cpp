#include "app/popups/dancer_gallery_manager.hpp"

#include "app/controls/number_pager.hpp"
#include "app/controls/widget_helper.hpp"
#include "app/screens/card_list.hpp"
#include "lib/app.hpp"
#include "lib/controls/image_button.hpp"
#include "lib/graphics/display_ext.hpp"
#include "lib/graphics/images.hpp"
#include "lib/touch/kvt_button.hpp"

namespace app {
namespace dancer_gallery {

constexpr const char* panelImage = "assets/images/scene/game/scrollviewBkg.png";
constexpr const char* cellImage = "assets/psd/gallery/images/frame.png";

struct Select {
  Work work;
};

}  // namespace dancer_gallery

DancerGalleryManager::DancerGalleryManager(lib::Context& ctx) : Trans(ctx), ctx_(ctx) {
  const lib::ScreenBox& screen = lib::app().screen;
  name = "galleryMgr";
  lib::addDimmer(*this);
  const auto panel = add<Group>();
  panel->setPosition(screen.cx, screen.cy);
  extend(panel);

  const auto touchRegion = lib::newTouchArea(
      *panel, {screen.l - screen.cx, screen.t - screen.cy, screen.r - screen.cx, screen.b - screen.cy});
  const auto background = lib::app().images->newImageRect(*panel, dancer_gallery::panelImage);
  const engine::Size size{background->width(), background->height()};
  addGrid(*panel, size, *touchRegion);
  addCloseButton(*panel, size);
}

void DancerGalleryManager::addGrid(Group& panel, engine::Size panelSize, DisplayObject& touchRegion) {
  constexpr double margin = 100;
  const engine::Size face = lib::app().images->getImageInfo(dancer_gallery::cellImage).value();
  const auto grid = panel.add<lib::PagerSlideView>(lib::PagerOptions{
      .width = panelSize.width - 20,
      .height = panelSize.height,
      .rows = 2,
      .columns = 2,
      .recordNum = static_cast<int>(works_.size()),
      .paddings = {.top = margin, .bottom = margin, .cellW = face.width + margin, .cellH = face.height + margin},
      .lazyLoading = true,
      .autoBlank = true,
      .resists = false});

  const auto label = panel.add<NumberPager>();
  label->text->setFontSize(35);
  label->text->setColor(card_list::pageNumberColor());
  label->setY((grid->getBoundary().yMax + panelSize.height / 2) / 2 - 32);
  label->follow(*grid);

  grid->addFlipListener(ctx_.guard([this] { ctx_.sndMgr->flip(); }));
  grid->attachCellRender([this](const lib::PagerSlideViewCell& cell) { return newCell(cell); });
  grid->render(&touchRegion);
  thumbnails_.finishVisible();
}

std::shared_ptr<engine::DisplayObject> DancerGalleryManager::newCell(const lib::PagerSlideViewCell& place) {
  constexpr double margin = 80;
  const auto cell = std::make_shared<Group>();
  const auto face = lib::app().images->newImageRect(*cell, dancer_gallery::cellImage);
  if (place.id > std::ssize(works_)) return cell;

  const Work& work = works_[place.id - 1];
  cell->name = "work-" + work.name;
  thumbnails_.add(*cell, {work.thumbnail()}, {.box = {face->width() - margin, face->height() - margin}});
  const auto select = [this, &work] {
    hide();
    dispatch(dancer_gallery::Select{work});
  };
  lib::Component::add<lib::KVTButton>(
      *cell, {.onPress = [this] { ctx_.sndMgr->tap(); }, .onRelease = select, .overScale = 0.99, .tap = true});
  return cell;
}

void DancerGalleryManager::addCloseButton(Group& panel, engine::Size panelSize) {
  const auto onEvent = WidgetHelper::tapThen(ctx_, [this] { hide(onCancel_); });
  const auto close =
      lib::ui::newButton({.image = "assets/images/scene/game/close.png", .overScale = 0.97, .onEvent = onEvent});
  close->name = "close";
  close->setPosition((close->face->width() - panelSize.width) / 2 + 4,
                     (close->face->height() - panelSize.height) / 2 + 8);
  panel.insert(close);
}

void DancerGalleryManager::show() {
  resetTransforms();
  popup();
}

void DancerGalleryManager::hide(std::function<void()> onHidden) {
  onClose([this, onHidden] {
    resetTransforms();
    setVisible(false);
    if (onHidden) onHidden();
  });
}

void DancerGalleryManager::addOnSelectListener(std::function<void(const Work&)> listener) {
  listen<dancer_gallery::Select>([listener](const dancer_gallery::Select& event) { listener(event.work); });
}

}  // namespace app
