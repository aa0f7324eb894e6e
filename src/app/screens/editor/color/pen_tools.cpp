#include "app/screens/editor/color/pen_tools.hpp"

#include <algorithm>

#include "lib/app.hpp"
#include "lib/graphics/color.hpp"
#include "lib/graphics/images.hpp"

namespace app {
namespace pen_tools {

const std::string folder = "assets/images/scene/draw/brush_menu/";

}  // namespace pen_tools

void PenTools::apply() const {
  const DrawConfig::Pen& chosen = DrawConfig::colors()[pen];
  brush->mode = chosen.eraserMode ? BrushMode::erase : BrushMode::draw;
  brush->color = lib::hexColor(chosen.color);
  brush->loadPreset(brushPreset(chosen.eraserMode ? "brushEraser" : brushName));
  applySize();
}

void PenTools::applySize() const {
  brush->setSizeScale(std::max(0.125, (size * 1.75 + 0.125) * lib::app().config.maxBrushScale));
}

PenColor PenTools::getCurrentColor() const {
  const std::string hex = DrawConfig::colors()[pen].color;
  return {lib::hexColor(hex), hex};
}

void PenTools::tint(engine::Shape& mark) const {
  mark.setColor(lib::hexColor(DrawConfig::colors()[pen].selectedColor));
}

std::shared_ptr<engine::Image> addPenImage(engine::Group& parent, size_t pen) {
  const DrawConfig::Pen& info = DrawConfig::colors()[pen];
  const auto image = lib::app().images->newImageRect(parent, pen_tools::folder + std::string(info.filename));
  image->setColor(lib::hexColor(info.color));
  return image;
}

std::shared_ptr<engine::Image> addPenMark(engine::Group& parent) {
  const auto mark = lib::app().images->newImageRect(parent, pen_tools::folder + "selected.png");
  mark->name = "mark";
  return mark;
}

}  // namespace app
