#include "app/screens/online/online_card.hpp"

#include <nlohmann/json.hpp>

#include "app/screens/online/webview_images.hpp"
#include "engine/files/files.hpp"
#include "engine/json/json.hpp"
#include "engine/run.hpp"
#include "engine/time/tweens.hpp"
#include "lib/app.hpp"
#include "lib/graphics/color.hpp"
#include "lib/graphics/display_ext.hpp"
#include "lib/graphics/images.hpp"
#include "lib/touch/kvt_button.hpp"

namespace app {
namespace online_card {

constexpr const char* frame = "ui7-kuang-2-1.png";

}  // namespace online_card

engine::Size OnlineCard::size() { return lib::app().images->getImageInfo(webview::image(online_card::frame)).value(); }

OnlineCard::OnlineCard()
    : button_(lib::ui::newGroupButton({.defaultList = {{webview::image(online_card::frame)}}, .canMoved = true})) {
  insert(button_);
  disable();
}

void OnlineCard::enable(lib::Context& owner, std::function<void(OnlineCard&)> onTap) {
  lib::Component::enable(lib::KVTButton::name, *button_);
  button_->onEvent = owner.guard([this, &owner, onTap = std::move(onTap)](lib::ButtonEvent event) {
    if (!tiedThumb_ || tiedThumb_->count() == 0) return;
    if (event.phase == lib::ButtonPhase::press) owner.sndMgr->tap();
    if (event.phase == lib::ButtonPhase::release) onTap(*this);
  });
}

void OnlineCard::disable() { lib::Component::disable(lib::KVTButton::name, *button_); }

void OnlineCard::showOwnThumbnail(Thumbnails& thumbnails, const std::string& path) {
  showThumbnail(thumbnails, {path}, 90);
}

void OnlineCard::showFetchedThumbnail(Thumbnails& thumbnails, const std::string& path) {
  constexpr auto temporary = engine::Directory::temporary;
  showThumbnail(thumbnails, {path, temporary}, 120);
  tiedThumb_->setY(-0.01 * lib::app().screen.w);
  engine::run().tweens->from(*tiedThumb_, {.time = 500, .alpha = 0});
}

void OnlineCard::showThumbnail(Thumbnails& thumbnails, Thumbnails::File file, double margin) {
  file_ = std::move(file);
  tiedThumb_ = thumbnails.add(face(), file_, {.box = {size().width - margin, size().height - margin}});
  tiedThumb_->name = "tiedThumb";
  face().insertAbove(face().child(0), tiedThumb_);  // below badge and dot
}

void OnlineCard::showDownloads(double count) {
  if (count <= 0) return;
  const auto badge = face().add<engine::Group>();
  const auto icon = lib::app().images->newImageRect(*badge, webview::image("ui7-icon-6-1.png"));
  icon->setX(-0.6 * icon->width());
  const auto number =
      badge->add<engine::Text>(engine::printJson(count), 0, 0, engine::Font::systemBold, 0.0183 * lib::app().screen.w);
  number->name = "downloads";
  number->setColor(lib::hexColor("#c8c6c7ff"));
  number->setX(0.7 * number->width());
  lib::centeringTranslateTo(*badge, {0, size().height / 2 - 0.7 * badge->height()});
}

void OnlineCard::showDot() {
  const auto dot = lib::app().images->newImageRect(face(), webview::image("ui7-dian-1.png"));
  dot->name = "dot";
  dot->setPosition(size().width / 2 - dot->width(), dot->height() - size().height / 2);
}

}  // namespace app
