#include "app/screens/book/home_show.hpp"

#include "app/character/face_loader.hpp"
#include "app/character/member_container.hpp"
#include "lib/app.hpp"
#include "lib/graphics/images.hpp"
#include "lib/graphics/zoom.hpp"

namespace app {

HomeShow::HomeShow(const std::string& picture, Options options) : options_(std::move(options)) {
  const auto background = lib::app().images->newImageRect(*this, picture);
  window_ = add<engine::Container>(background->width() - options_.offsetWH.width,
                                   background->height() - options_.offsetWH.height);
  window_->setPosition(options_.offsetXY);
}

void HomeShow::show(const std::string& faceDocument, engine::Directory directory) {
  window_->clear();
  const PartRef face = FaceLoader::load(faceDocument, directory, PartOptions::playing());
  if (!face) return;
  lib::zoomObject(*face, {window_->width(), window_->height()}, lib::Fit::clamp);
  window_->insert(face);
  face->translateTo({});
  face->members()->playEmotion(options_.aniName, {.loop = true});
}

}  // namespace app
