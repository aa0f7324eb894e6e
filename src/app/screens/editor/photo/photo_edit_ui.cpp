#include "app/screens/editor/photo/photo_edit_ui.hpp"

#include "lib/app.hpp"
#include "lib/graphics/display_ext.hpp"
#include "lib/touch/pinch_zoom_rotate.hpp"

namespace app {

EditUI::EditUI(lib::Context& ctx, std::shared_ptr<DisplayObject> photo, const std::string& coverType, Exits exits)
    : PhotoPage(ctx, coverType), exits_(std::move(exits)), photo_(std::move(photo)) {
  name = "editPage";
  const auto& screen = lib::app().screen;
  gestureArea_ = lib::newTouchArea(*underCover_, screen.bounds());
  lib::Component::add<lib::PinchZoomRotate>(*gestureArea_, {.scaleRange = {0.5, 2}, .carried = photo_});
  underCover_->insert(photo_);
  photo_->name = "photo";
  photo_->setPosition(screen.cx, screen.cy);
  cover_->enableMaskTransform();
  addButtons();
}

void EditUI::addButtons() {
  const auto& screen = lib::app().screen;
  const auto ok = addButton({.name = "captureOk", .image = "confirm", .onRelease = [this] { confirm(); }});
  ok->setPosition(screen.cx, screen.b - 0.55 * ok->height());

  const auto close = addButton({.name = "capClose", .onRelease = exits_.onClose});
  close->setPosition(screen.r - 0.45 * close->width(), screen.t + 0.45 * close->height());

  if (!exits_.onBack) return;
  const auto back = addButton({.name = "back", .onRelease = exits_.onBack});
  back->setPosition(screen.l + 0.45 * back->width(), close->y());
}

void EditUI::confirm() {
  lib::Component::disable(lib::PinchZoomRotate::name, *gestureArea_);
  flash([this] { exits_.onConfirm(cover_->takePicture(photo_)); });
}

}  // namespace app
