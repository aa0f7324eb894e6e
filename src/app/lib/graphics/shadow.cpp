/*
 * Draws a shadow as two blurred copies of one form, set apart in opposite directions. The
 * constructor places them in the shadow's own units, while `adjust` and `expand` convert from
 * units of the screen. Their results hold for the scale and turn at the time of the call, so both
 * are needed again after a change.
 */
#include "app/lib/graphics/shadow.hpp"

#include <cmath>

#include "engine/graphics/texture.hpp"
#include "engine/run.hpp"
#include "lib/graphics/shader.hpp"

namespace app {

Shadow::Shadow(engine::TextureRef form, double width, double height)
    : topLeft(add<engine::Image>(form, engine::Size{width, height})),
      bottomRight(add<engine::Image>(form, engine::Size{width, height})) {
  for (auto* copy : {topLeft.get(), bottomRight.get()}) {
    copy->setEffect(lib::shader::fast_blur);
    copy->setEffectParameter("widthOffset", 0.4);
    copy->setEffectParameter("heightOffset", 0.4);
    copy->setEffectParameter("grey", 0.1);
  }
  topLeft->setPosition(-2, -2);
  bottomRight->setPosition(2, 2);
}

std::shared_ptr<Shadow> Shadow::createByObject(const std::shared_ptr<engine::Shape>& object, double pixelScale) {
  constexpr double margin = 8;  // for the blur
  const auto form =
      engine::run().textures->makeCanvas(object->width() + 2 * margin, object->height() + 2 * margin, pixelScale);
  // This overwrites the object's own position.
  object->setPosition(0, 0);
  form->draw(object);
  // The size includes the margins, so the form keeps its scale: an object of 100 by 60 gives a
  // shadow of 116 by 76.
  return std::make_shared<Shadow>(form, form->width(), form->height());
}

void Shadow::adjust() {
  const engine::Point middle = toContent({});
  // At scale 0.5 and without a turn, this gives (-4, -4).
  topLeft->setPosition(toLocal(middle - engine::Point{2, 2}));
  bottomRight->setPosition(toLocal(middle + engine::Point{2, 2}));
}

void Shadow::expand(double value, double grey) {
  const engine::Matrix& view = toContentMatrix();
  // The length of the transformed x axis, which a turn does not change. It stands for both
  // directions, so the scaling should be uniform; at scale 2, a `value` of 3 becomes 1.5.
  const double scale = std::hypot(view.a, view.b);
  for (auto* copy : {topLeft.get(), bottomRight.get()}) {
    copy->setEffectParameter("widthOffset", value / scale);
    copy->setEffectParameter("heightOffset", value / scale);
    copy->setEffectParameter("grey", grey);
  }
}

}  // namespace app
