#include "app/screens/editor/photo/photo_page.hpp"

#include "app/layout/layout_loader.hpp"
#include "lib/touch/touch_manager.hpp"

namespace app {

PhotoPage::PhotoPage(lib::Context& ctx, const std::string& coverType)
    : ctx_(ctx), underCover_(add<Group>()), cover_(add<FaceCover>(coverType)), buttons_(add<Group>()) {}

std::shared_ptr<lib::ImageButton> PhotoPage::addButton(const ButtonSpec& spec) {
  const auto onEvent = [this, spec](lib::ButtonEvent event) {
    if (event.phase == lib::ButtonPhase::release) spec.onRelease();
    if (event.phase != lib::ButtonPhase::press) return;
    if (spec.onPress)
      spec.onPress();
    else
      ctx_.sndMgr->tap();
  };
  const std::string image = spec.image.empty() ? spec.name : spec.image;
  const auto button = lib::ui::newButton({.image = LayoutLoader::getImagePath("camera_buttons") + image + ".png",
                                          .overScale = 0.95,
                                          .type = lib::ButtonType::button,
                                          .onEvent = guard(onEvent)});
  button->name = spec.name;
  buttons_->insert(button);
  return button;
}

void PhotoPage::flash(std::function<void()> take) {
  lib::stopChildrenTouch(*buttons_, true);
  buttons_->setVisible(false);
  cover_->setVisible(false);
  timers_.setTimeout(100, guard(std::move(take)));
}

}  // namespace app
