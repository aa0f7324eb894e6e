#include "app/popups/gallery.hpp"

#include "app/controls/number_pager.hpp"
#include "app/screens/card_list.hpp"
#include "lib/app.hpp"
#include "lib/graphics/images.hpp"
#include "lib/touch/kvt_button.hpp"

namespace app {

Gallery::Gallery(lib::Context& ctx, GalleryOptions options, DisplayObject* touchRegion)
    : ctx_(ctx), options_(std::move(options)), works_(options_.items ? *options_.items : Works::newestFirst()) {
  const auto background = lib::app().images->newImageRect(*this, options_.pageImage);
  size_ = {background->width(), background->height()};
  addGrid(touchRegion);
}

void Gallery::addGrid(DisplayObject* touchRegion) {
  constexpr double margin = 100;
  const engine::Size face = lib::app().images->getImageInfo(options_.cellImage).value();
  const auto grid = add<lib::PagerSlideView>(lib::PagerOptions{
      .width = options_.width > 0 ? options_.width : size_.width - 20,
      .height = options_.height > 0 ? options_.height : size_.height,
      .rows = 2,
      .columns = options_.column,
      .recordNum = static_cast<int>(works_.size()),
      .paddings = {.top = margin, .bottom = margin, .cellW = face.width + margin, .cellH = face.height + margin},
      .lazyLoading = true,
      .autoBlank = true,
      .resists = false});

  const auto label = add<NumberPager>();
  label->text->setFontSize(35);
  label->text->setColor(card_list::pageNumberColor());
  label->setY((grid->getBoundary().yMax + size_.height / 2) / 2 - 32);
  label->follow(*grid);

  grid->addFlipListener(ctx_.guard([this] { ctx_.sndMgr->flip(); }));
  grid->attachCellRender([this](const lib::PagerSlideViewCell& cell) { return newCell(cell); });
  grid->render(touchRegion);
}

std::shared_ptr<engine::DisplayObject> Gallery::newCell(const lib::PagerSlideViewCell& place) {
  constexpr double margin = 80;
  const auto cell = std::make_shared<Group>();
  const auto face = lib::app().images->newImageRect(*cell, options_.cellImage);
  if (place.id > std::ssize(works_)) return cell;

  const Work& work = works_[place.id - 1];
  cell->name = "work-" + work.name;
  thumbnails_.add(*cell, {work.thumbnail()}, {.box = {face->width() - margin, face->height() - margin}});
  lib::Component::add<lib::KVTButton>(*cell, {.onPress = [this] { ctx_.sndMgr->tap(); },
                                              .onRelease = [this, &work] { dispatch(Select{work}); },
                                              .overScale = 0.99,
                                              .tap = true});
  return cell;
}

}  // namespace app
