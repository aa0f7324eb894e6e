#include "app/screens/editor/photo/face_cover.hpp"

#include <map>

#include "engine/run.hpp"
#include "lib/app.hpp"
#include "lib/graphics/images.hpp"
#include "lib/graphics/shader.hpp"

namespace app {
namespace face_cover {

constexpr double rimWidth = 16;  // it shows where the hole is, even in a dark room
constexpr engine::Size widestPicture{1024, 1024};

/// The masks of the covers that are not for heads.
const std::map<std::string, std::string> masks = {
    {"circle", "circle_mask.png"}, {"rect", "rect_mask.png"}, {"plain", ""}};

}  // namespace face_cover

FaceCover::FaceCover(const std::string& coverType)
    : texture_(engine::run().textures->makeCanvas(lib::app().screen.rw, lib::app().screen.rh, lib::app().screen.ratio)),
      coverType_(coverType) {
  const auto& screen = lib::app().screen;
  Group& sheet = texture_->list();
  add<engine::Image>(texture_);
  setPosition(screen.cx, screen.cy);

  const auto mask = face_cover::masks.find(coverType);
  const bool isHead = mask == face_cover::masks.end();
  if (isHead || !mask->second.empty()) {
    sheet.add<engine::Rectangle>(0, 0, screen.rw, screen.rh)->setColor({0.2, 0.2, 0.2, 0.9});
    rim_ = sheet.add<engine::Rectangle>(0, 0, 0, 0);
    hole_ = lib::app().images->newImageRect(
        sheet, isHead ? coverType : "assets/images/scene/draw/pictureCapture/cover/" + mask->second);
    hole_->setBlend(engine::Blend::erase);
    rim_->setFill(hole_->texture(), engine::run().textures->make({1, 1, {0xFF, 0xF1, 0xD6, 0xFF}}));
    rim_->setEffect(lib::shader::composites::texture_ignore);
  }
  if (isHead) ratio_ = scaleRatio;
  cutHole(isHead ? engine::Size{hole_->width(), hole_->height()} : face_cover::widestPicture);
}

void FaceCover::cutHole(engine::Size picture) {
  pictureSize_ = picture;
  if (hole_) {
    const auto [width, height] = holeSize();
    hole_->setSize(width, height);
    rim_->setSize(width + 2 * face_cover::rimWidth, height + 2 * face_cover::rimWidth);
  }
  texture_->renderAnew();
}

void FaceCover::enableMaskTransform() {
  if (hole_ && face_cover::masks.contains(coverType_))
    add<FingerTransform>(pictureSize_, [this](engine::Size size) { cutHole(size); });
}

std::shared_ptr<engine::Image> FaceCover::takePicture(const std::shared_ptr<DisplayObject>& photo) const {
  // The photo is drawn anew, not captured from the screen: so it is as sharp as the head's paint on any screen, and no
  // alert or snowflake gets into it.
  const auto sheet = std::make_shared<Group>();
  sheet->add<engine::Rectangle>(0, 0, pictureSize_.width, pictureSize_.height);
  const auto shrunken = sheet->add<Group>();
  shrunken->setScale(1 / ratio_);
  shrunken->setPosition(position() * (-1 / ratio_));
  shrunken->insert(photo);

  const auto texture = engine::run().textures->makeCanvas(pictureSize_.width, pictureSize_.height);
  texture->draw(sheet);
  const auto picture = std::make_shared<engine::Image>(texture);
  picture->setPosition(position());
  if (coverType_ == "circle") {
    picture->setFill(hole_->texture(), texture);
    picture->setEffect(lib::shader::composites::texture_ignore);
  }
  return picture;
}

}  // namespace app
