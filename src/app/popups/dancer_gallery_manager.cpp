#include "app/popups/dancer_gallery_manager.hpp"

#include "app/controls/widget_helper.hpp"
#include "lib/app.hpp"
#include "lib/controls/image_button.hpp"
#include "lib/graphics/display_ext.hpp"

namespace app {

DancerGalleryManager::DancerGalleryManager(lib::Context& ctx) : Trans(ctx), ctx_(ctx) {
  const lib::ScreenBox& screen = lib::app().screen;
  name = "galleryMgr";
  lib::addDimmer(*this);
  const auto panel = add<Group>();
  panel->setPosition(screen.cx, screen.cy);
  extend(panel);

  const auto touchRegion = lib::newTouchArea(
      *panel, {screen.l - screen.cx, screen.t - screen.cy, screen.r - screen.cx, screen.b - screen.cy});
  gallery_ = panel->add<Gallery>(ctx, GalleryOptions{}, touchRegion.get());
  gallery_->finishVisible();
  addOnSelectListener([this](auto&) { hide(); });
  addCloseButton(*panel, gallery_->size());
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
  gallery_->listen<Gallery::Select>([listener](const Gallery::Select& event) { listener(event.work); });
}

}  // namespace app
