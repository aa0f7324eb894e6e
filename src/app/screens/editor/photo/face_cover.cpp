#include "app/screens/editor/photo/face_cover.hpp"

#include "engine/graphics/texture.hpp"
#include "engine/run.hpp"
#include "lib/app.hpp"
#include "lib/graphics/images.hpp"
#include "lib/graphics/shader.hpp"

namespace app {
namespace {

/// Returns the shape of the hole in cream paper, a little larger. It shows where the hole is, even in a dark room.
std::shared_ptr<engine::Shape> newRimAround(const engine::Image& hole) {
  constexpr double rimWidth = 16;
  const auto rim = std::make_shared<engine::Rectangle>(0, 0, hole.contentWidth() + 2 * rimWidth,
                                                       hole.contentHeight() + 2 * rimWidth);
  rim->setFill(hole.texture(), engine::run().textures->make({1, 1, {0xFF, 0xF1, 0xD6, 0xFF}}));
  rim->setEffect(lib::shader::composites::texture_ignore);
  return rim;
}

}  // namespace

FaceCover::FaceCover(const std::string& coverImagePath) {
  const auto& screen = lib::app().screen;
  const auto sheet = std::make_shared<Group>();
  sheet->add<engine::Rectangle>(0, 0, screen.aw, screen.ah)->setColor({0.2, 0.2, 0.2, 0.9});
  const auto hole = lib::app().images->newImageRect(*sheet, coverImagePath);
  headSize_ = {hole->width(), hole->height()};
  hole->setScale(scaleRatio);
  hole->setBlend(engine::Blend::erase);
  sheet->insertBelow(*hole, newRimAround(*hole));

  const auto texture = engine::run().textures->makeCanvas(screen.aw, screen.ah, screen.ratio);
  texture->draw(sheet);
  add<engine::Image>(texture);
  setPosition(screen.cx, screen.cy);
}

std::shared_ptr<engine::Image> FaceCover::takePicture(const std::shared_ptr<DisplayObject>& photo) const {
  // The photo is drawn anew, not captured from the screen: so it is as sharp as the head's paint on any screen, and no
  // alert or snowflake gets into it.
  const auto sheet = std::make_shared<Group>();
  sheet->add<engine::Rectangle>(0, 0, headSize_.width, headSize_.height);
  const auto shrunken = sheet->add<Group>();
  shrunken->setScale(1 / scaleRatio);
  shrunken->setPosition(position() * (-1 / scaleRatio));
  shrunken->insert(photo);

  const auto texture = engine::run().textures->makeCanvas(headSize_.width, headSize_.height);
  texture->draw(sheet);
  const auto picture = std::make_shared<engine::Image>(texture);
  picture->setPosition(position());
  return picture;
}

}  // namespace app
