#include "app/character/container_object.hpp"

#include <algorithm>

#include "app/character/spine_animation.hpp"
#include "app/painting/material.hpp"
#include "engine/run.hpp"
#include "lib/app.hpp"
#include "lib/graphics/images.hpp"
#include "lib/graphics/shader.hpp"

namespace app {
namespace container_object {

constexpr double reach = 70;  // a finger finds thin parts of the paper as if they were this wide

/// Returns the path of the picture with the same name and another ending, or nothing if the artist made none.
std::optional<std::string> companion(const std::string& picture, const char* ending) {
  const std::string path = picture.substr(0, picture.rfind(".png")) + ending;
  return lib::app().images->getImageInfo(path) ? std::optional(path) : std::nullopt;
}

engine::TextureRef load(const std::string& picture) {
  if (auto texture = engine::run().textures->load(picture)) return texture;
  throw engine::Error("cannot load " + picture);
}

/// Returns what the child has painted or, for a fresh part, the colours that it comes with. Either may be null.
engine::TextureRef firstPaint(const std::string& picture, engine::Size size, const PartOptions& options,
                              const SurfaceData* saved) {
  if (saved) return PaperSurface::loadPaint(saved->paint, size, options);
  const auto colours = options.noColor ? std::nullopt : companion(picture, "-2.png");
  return colours ? load(*colours) : nullptr;
}

}  // namespace container_object

ContainerObject::ContainerObject(const SkeletonFile& file, const engine::skeleton::Slot& slot,
                                 const PartOptions& options, const SurfaceData* saved)
    : attachment_(slot.attachment) {
  using namespace container_object;
  const auto& region = *slot.attachment;
  const std::string image = file.imagePath(region.name), thumb = file.thumbPath(region.name);
  const std::string& shown = options.useThumb ? thumb : image;
  const engine::Size size{region.width, region.height};
  form_ = load(shown);

  if (!options.noShadow) shadow_ = add<Shadow>(makeShape(region, load(thumb)), makeShape(region, load(thumb)));
  view_ = makeShape(region, form_);
  insert(view_);
  changeMaterial(saved && !saved->material.empty() ? saved->material : file.material(slot));

  const auto paint = firstPaint(shown, size, options, saved);
  if (options.noCanvas) {
    if (paint) insert(createMaskedView(paint));
    return;
  }
  // The small picture is exact enough for a finger, and read in a quarter of the time.
  const Poly outline = Poly::createByImage(companion(image, "-shape.png").value_or(thumb), this, size);
  addCanvas(size, outline, [this](const engine::TextureRef& texture) { return createMaskedView(texture); }, reach);
  canvas()->setPaint(paint);
}

void ContainerObject::paint(const std::shared_ptr<engine::DisplayObject>& object) {
  if (!canvas()) return object->remove();
  const engine::Size size{attachment_->width, attachment_->height};
  const auto picture = engine::run().textures->makeCanvas(size.width, size.height);
  object->setPosition(0, 0);
  picture->draw(object);
  // Hiding the rest would not do: the paint is saved and shared whole, with the room and the people around a face.
  const auto stencil = std::make_shared<engine::Image>(form_, size);
  stencil->setBlend({engine::Factor::zero, engine::Factor::srcAlpha});
  picture->draw(stencil);
  canvas()->setPaint(picture);
}

void ContainerObject::showMaterial(const std::string& textureFile) {
  setMaskedMaterial(*view_, form_, textureFile, attachment_->width, attachment_->height);
}

std::shared_ptr<engine::Shape> ContainerObject::createMaskedView(const engine::TextureRef& texture) const {
  auto view = makeShape(*attachment_, form_);
  if (attachment_->mesh)  // the view takes the paper's vertices, as a skeleton at rest never sets them again
    std::ranges::copy(static_cast<engine::Mesh&>(*view_).edit(), static_cast<engine::Mesh&>(*view).edit().begin());
  view->setFill(form_, texture);
  view->setEffect(lib::shader::composites::texture_ignore);
  return view;
}

std::shared_ptr<engine::Shape> createCompositePaint(const SkeletonFile& file, const engine::skeleton::Slot& slot) {
  const std::string effect = file.valueByKey(slot, "composite").value_or("0");
  if (effect == "0") return nullptr;
  const auto picture = container_object::load(file.imagePath(slot.attachment->name));
  auto view = makeShape(*slot.attachment, picture);
  view->setFill(picture, container_object::load("assets/images/" + file.valueByKey(slot, "paper").value_or("")));
  view->setEffect("composite." + effect);
  return view;
}

}  // namespace app
