/*
 * Gives drawn and cut parts their common behaviour: finding the middle by which a document places
 * them, sizing for the slider, and showing an outline, drop shadow or paper behind them. These
 * three share one lazily made image, and the name of its current effect decides what applies.
 * Outline widths are refitted after slider changes, whereas shadow widths are worked out whenever
 * the shadow is shown.
 */
#include "app/character/character_part.hpp"

#include <algorithm>
#include <cmath>

#include "app/character/draw_config.hpp"
#include "app/character/member_container.hpp"
#include "app/character/paper_surface.hpp"
#include "lib/graphics/shader.hpp"
#include "lib/math/geometry.hpp"

namespace app {

CharacterPart::CharacterPart(PartKind kind, PartType partType, std::string fullName)
    : spineType(kind), type(partType), spineName(std::move(fullName)) {
  name = traits(type).name;
}

bool CharacterPart::shapeContains(engine::Point content) const {
  return std::ranges::any_of(surfaces(), [&](const PaperSurface* surface) { return surface->shapeContains(content); });
}

engine::Bounds CharacterPart::storedBounds() {
  engine::Bounds box = localBounds();
  if (!members()) return box;
  members()->eachMember([&](CharacterPart& member) {
    if (member.spineType != PartKind::eye) return;
    const engine::Bounds eye = member.storedBounds();
    // All four corners are converted, because two opposite ones would not span the box of a
    // rotated eye.
    for (const double x : {eye.xMin, eye.xMax})
      for (const double y : {eye.yMin, eye.yMax}) box.add(toLocal(member.toContent({x, y})));
  });
  return box;
}

// The children move back by the middle and the origin moves forward by the same distance in the
// parent's units, so the two cancel. With middle (10, 4), scale 2 and no rotation, children move
// by (-10, -4) and the part by (20, 8).
void CharacterPart::centering() {
  const engine::Point middle = storedBounds().centre();
  for (const auto& child : children()) child->setPosition(child->position() - middle);
  setPosition(position() + lib::rotateAboutPoint({middle.x * xScale(), middle.y * yScale()}, {}, rotation()));
}

void CharacterPart::translateTo(engine::Point point) {
  centering();
  setPosition(point);
}

void CharacterPart::setScaleValue(double value) {
  const auto range = DrawConfig::getComponentScaleRange(type, spineName);
  if (!initScaleValue) initScaleValue = xScale();
  // Counted from `initScaleValue`, not the present scale, so repeated calls do not add up. From
  // 0.5 with a lower range of 0.2, the value -1 gives 0.3. The height follows by the same ratio,
  // which needs a nonzero `xScale()`.
  const double wanted = std::max(0.1, *initScaleValue + value * (value < 0 ? range.lower : range.upper));
  setScale(wanted, yScale() * wanted / xScale());
  fitOutlineWidth();
}

void CharacterPart::fitOutlineWidth() {
  // Dividing by the scale keeps the outline equally wide on parts of different sizes: a pixel
  // scale of 2 and a total scale of 0.5 give 32.
  if (const auto& image = selectedOutline(); image && image->effect() && image->effect()->name == "outline")
    image->setEffectParameter("outlineWidth", 8 * selectedOutline_.pixelScale / std::abs(xScale() * image->xScale()));
}

double CharacterPart::getScaleValue(std::optional<double> scale) const {
  return initScaleValue ? scale.value_or(xScale()) - *initScaleValue : 0;
}

engine::Shape* CharacterPart::showSelectedOutline(bool visible, const char* effect) {
  if (!selectedOutline()) selectedOutline_ = makeSelectedOutline();
  engine::Shape* image = selectedOutline().get();
  if (!image) return nullptr;
  image->setBoxless(true);  // a head is placed by the middle of its box, which must not depend on the outline
  image->setEffect(effect);
  image->setVisible(visible);
  return image;
}

void CharacterPart::setOutlineVisible(bool visible) {
  showSelectedOutline(visible, lib::shader::filters::outline);
  fitOutlineWidth();
}

void CharacterPart::setDropShadowVisible(bool visible) { showShadow(visible, lib::shader::filters::fast_blur); }

void CharacterPart::setDragAlpha(double alpha) {
  for (const auto& child : children())
    if (child != selectedOutline()) child->setAlpha(alpha);
  layOnPaper(alpha < 1);
}

void CharacterPart::layOnPaper(bool paper, double picture) {
  const engine::Shape* image = selectedOutline().get();
  if (!image || !image->visible() || !image->effect()) return;
  const std::string& now = image->effect()->name;
  // Only the opposite state is switched, so an outline stays as it is and repeated calls during a
  // drag change nothing.
  if (now != (paper ? "fast_blur" : "tracing_paper")) return;
  showShadow(true, paper ? lib::shader::filters::tracing_paper : lib::shader::filters::fast_blur);
  selectedOutline()->setEffectParameter("picture", picture);
}

void CharacterPart::showShadow(bool visible, const char* effect) {
  engine::Shape* image = showSelectedOutline(visible, effect);
  if (!image) return;
  const engine::Matrix& view = image->toContentMatrix();
  const double blur = selectedOutline_.blur * selectedOutline_.pixelScale;
  // The hypotenuse is the length of one image unit in content coordinates, so the blur looks the
  // same at any scale or rotation.
  image->setEffectParameter("widthOffset", blur / std::hypot(view.a, view.b));
  image->setEffectParameter("heightOffset", blur / std::hypot(view.c, view.d));
}

void CharacterPart::clearSelectedOutline() {
  if (selectedOutline()) selectedOutline()->remove();
  selectedOutline_ = {};
}

void CharacterPart::setShadowVisible(bool visible) {
  for (PaperSurface* surface : surfaces())
    if (surface->shadow()) surface->shadow()->setVisible(visible);
}

std::vector<PartRef> partsIn(const engine::Group& group) {
  std::vector<PartRef> parts;
  for (const auto& child : group.children())
    if (auto part = std::dynamic_pointer_cast<CharacterPart>(child)) parts.push_back(std::move(part));
  return parts;
}

}  // namespace app
