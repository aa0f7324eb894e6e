#include "app/screens/gallery/photo_shoot.hpp"

#include "app/character/combination_object.hpp"
#include "engine/graphics/capture.hpp"
#include "lib/app.hpp"
#include "lib/files/data.hpp"
#include "lib/graphics/color.hpp"
#include "lib/graphics/display_ext.hpp"
#include "lib/sound/sound_list.hpp"
#include "lib/touch/touch_manager.hpp"

namespace app {
namespace {

/// Its steps follow each other by themselves: `growIn`, `pose` on the card that is photographed, and `shoot`.
class PhotoShoot : public engine::Group {
 public:
  PhotoShoot(lib::Context& owner, const Work& work) : owner_(owner) {
    name = "photo";
    lib::addTouchBlocker(*lib::addFullScreenColorBackground(*this, {1, 1, 1}));
    card_ = add<engine::Group>();
    card_->setVisible(false);
    lib::addFullScreenColorBackground(*card_, lib::hexColor("#f9f9f9"));
    character_ = add<CombinationObject>(work.document(), PartOptions{.noCanvas = true, .noColor = true});
    character_->setVisible(false);
    lib::centeringDisplayGroup(*character_);
    owner_.timerMgr.setTimeout(100, guard([this] { growIn(); }));
  }

 private:
  void growIn() {
    constexpr double margin = 128;
    const lib::ScreenBox& screen = lib::app().screen;
    if (character_->contentWidth() > 0 && character_->contentHeight() > 0)
      lib::zoomObject(*character_, {screen.rw - margin, screen.rh - margin});
    character_->setPosition(screen.cx, screen.cy);
    character_->setVisible(true);
    lib::app().sounds->play("gallery_camera");
    const auto onGrown = [this](auto&) { pose(); };
    owner_.transMgr.from(
        *character_, {.time = 300, .delay = 100, .xScale = 0.01, .yScale = 0.01, .alpha = 0, .onComplete = onGrown});
  }

  void pose() {
    card_->setVisible(true);
    card_->insert(character_);
    owner_.timerMgr.setTimeout(100, guard([this] { shoot(); }));
  }

  void shoot() {
    // The way out is set first, so that no failure leaves the screen white.
    const auto leave = guard([this](auto&) { remove(); });
    owner_.transMgr.to(*character_, {.time = 300, .delay = 1100, .xScale = 0.01, .yScale = 0.01, .onComplete = leave});
    if (const engine::Result saved = engine::saveToLibrary(*card_); !saved) {
      lib::app().log.error("Cannot store the photo: " + saved.error);
      lib::Data::alertNoStorage();
    }
  }

  lib::Context& owner_;
  std::shared_ptr<engine::Group> card_, character_;
};

}  // namespace

void takePhoto(lib::Context& owner, engine::Group& view, const Work& work) { view.add<PhotoShoot>(owner, work); }

}  // namespace app
