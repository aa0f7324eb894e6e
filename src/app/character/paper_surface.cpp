#include "app/character/paper_surface.hpp"

#include <algorithm>

#include "app/character/draw_config.hpp"
#include "engine/files/files.hpp"
#include "engine/run.hpp"
#include "lib/core/random.hpp"
#include "lib/graphics/color.hpp"
#include "lib/graphics/display_ext.hpp"

namespace app {

PaperSurface::PaperSurface() : paintName(lib::getUID(12)) {}

void PaperSurface::changeMaterial(const std::string& name) {
  if (name == materialName_) return;
  materialName_ = name;
  showMaterial(DrawConfig::getTexturePath(name));
}

void PaperSurface::setColor(const std::string& hex) {
  color_ = hex;
  showColor();
}

void PaperSurface::setSlotColor(engine::Color color) {
  if (color == slotColor_) return;
  slotColor_ = color;
  showColor();
}

void PaperSurface::showColor() {
  const engine::Color own = lib::hexColor(color_);
  view_->setColor({own.r * slotColor_.r, own.g * slotColor_.g, own.b * slotColor_.b});
}

engine::Subscription PaperSurface::prepareToFill(std::function<void(PaperSurface&)> fillAction) {
  return listen<engine::TouchEvent>([this, fillAction = std::move(fillAction)](engine::TouchEvent& touch) {
    const bool onPaper = polygon_ ? polygonContains(touch.point()) : view_->hit(touch.point());
    if (touch.phase != engine::TouchPhase::began || !onPaper) return false;
    fillAction(*this);
    return true;
  });
}

void PaperSurface::replaceView(std::shared_ptr<engine::Shape> view) {
  const engine::Point scale = lib::getWorldScale(*this);
  view_->setSize(view->contentWidth() / std::abs(scale.x), view->contentHeight() / std::abs(scale.y));
  view_ = std::move(view);
}

engine::TextureRef PaperSurface::loadPaint(const std::string& name, engine::Size size, const PartOptions& options) {
  if (name.empty()) return nullptr;
  const auto& [folder, directory] = options.paintSource;
  const bool small = options.useThumb && engine::run().files->exists(folder + name + "_small.png", directory);
  const std::string file = folder + name + (small ? "_small.png" : ".png");
  if (directory == engine::Directory::resource) return engine::run().textures->load(file);
  // The app saves a pixel for each unit. A work from elsewhere may have far more, which nobody would see.
  const double largestSide = std::max(size.width, size.height) * (options.useThumb ? 0.5 : 1) + 2;
  const auto picture = engine::readPhoto(engine::run().files->path(file, directory), static_cast<int>(largestSide));
  return picture ? engine::run().textures->make(*picture) : nullptr;
}

std::shared_ptr<engine::Image> PaperSurface::getPaint() const {
  auto paint = canvas_ ? canvas_->clonePaint() : nullptr;
  if (paint) paint->name = paintName;
  return paint;
}

bool PaperSurface::shapeContains(engine::Point content) const {
  return touchArea_ ? touchArea_->contains(content) : polygonContains(content);
}

void PaperSurface::addCanvas(engine::Size size, Poly outline, MaskedCanvas::MakeView makeView, double reach) {
  const auto [width, height] = size;
  if (width < smallestTouch || height < smallestTouch)
    touchArea_ = Poly::createByWH(std::max(width, smallestTouch), std::max(height, smallestTouch), this);
  else if (outline.polygon().isLegal() && outline.polygon().area() < 0.9 * width * height)
    touchArea_ = outline.createExtraTouchArea(reach);
  polygon_ = outline;
  canvas_ = add<MaskedCanvas>(width, height, std::move(outline), std::move(makeView));
  canvas_->setDrawable(false);
}

}  // namespace app
