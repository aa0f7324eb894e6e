#include "app/games/draw_layer.hpp"

#include <array>

#include "app/controls/widget_helper.hpp"
#include "engine/graphics/texture.hpp"
#include "engine/run.hpp"
#include "lib/app.hpp"
#include "lib/graphics/color.hpp"
#include "lib/graphics/display_ext.hpp"
#include "lib/graphics/images.hpp"
#include "lib/graphics/zoom.hpp"
#include "lib/touch/button.hpp"

namespace app {
namespace draw_layer {

using engine::Point;

constexpr std::array colours{"E4572E", "F08A24", "F2B84B", "6FAE4E", "4FA3D1", "7A3E78", "F28CA0", "3B2A26"};
constexpr Point sheetPlace{768, 960}, figurePlace{768, 820}, boxPlace{768, 1650}, tickPlace{1330, 290};
constexpr engine::Size figureRoom{1120, 900};
constexpr double crayonY = 1545, pitch = 144, rise = 50;  // the chosen crayon stands so much higher

std::shared_ptr<engine::DisplayObject> fixedPiece(const SkeletonFile& file, const engine::skeleton::Slot& slot) {
  return makeShape(*slot.attachment, engine::run().textures->load(file.imagePath(slot.attachment->name)));
}

bool keepsColours(const engine::skeleton::Slot& slot) { return slot.attachment->name.starts_with('-'); }

}  // namespace draw_layer

DrawLayer::DrawLayer(lib::Context& ctx, const std::string& skeletonName)
    : ctx_(ctx), file_(SkeletonFile::load(skeletonName)) {
  setVisible(false);
  setAlpha(0);
  lib::addDimmer(*this);
  lib::app().images->newImageRect(*this, "assets/images/scene/game/doodle.png")->setPosition(draw_layer::sheetPlace);
  addFigure();
  addCrayons();
  addTick();
}

void DrawLayer::addFigure() {
  figure_ = add<SpineAnimation>(file_, [this](const engine::skeleton::Slot& slot) {
    if (draw_layer::keepsColours(slot)) return draw_layer::fixedPiece(*file_, slot);
    const auto piece = std::make_shared<ContainerObject>(*file_, slot, PartOptions{}, nullptr);
    piece->canvas()->setBrush(brush_);
    piece->canvas()->setDrawable(true);
    pieces_[slot.attachment->name] = piece;
    return std::static_pointer_cast<engine::DisplayObject>(piece);
  });
  figure_->stopUpdate();
  const engine::Bounds box = figure_->localBounds();
  const double scale = lib::getObjectScaleValue({box.width(), box.height()}, draw_layer::figureRoom).x;
  figure_->setScale(scale);
  figure_->setPosition(draw_layer::figurePlace - box.centre() * scale);
}

void DrawLayer::addCrayons() {
  using namespace draw_layer;
  brush_->loadPreset(brushPreset("default"));
  brush_->setSizeScale(1.5);
  for (size_t i = 0; i < colours.size(); ++i) {
    const auto& crayon = crayons_.emplace_back(add<engine::Group>());
    crayon->name = "crayon" + std::to_string(i + 1);
    crayon->setPosition(sheetPlace.x + (double(i) - (colours.size() - 1) / 2.0) * pitch, crayonY);
    const auto image = lib::app().images->newImageRect(*crayon, "assets/images/scene/draw/brush_menu/pen1.png");
    image->setColor(lib::hexColor(colours[i]));
    image->setRotation(-90);
    lib::Component::add<lib::Button>(*crayon, {.onPress = [this, i](auto&) {
      ctx_.sndMgr->tap();
      choose(i);
    }});
  }
  lib::app().images->newImageRect(*this, "assets/images/scene/game/crayon_box.png")->setPosition(boxPlace);
  choose(4);
}

void DrawLayer::choose(size_t chosen) {
  using namespace draw_layer;
  brush_->color = lib::hexColor(colours[chosen]);
  for (size_t i = 0; i < crayons_.size(); ++i) {
    ctx_.transMgr.cancel(*crayons_[i]);
    ctx_.transMgr.to(*crayons_[i],
                     {.time = 250, .easing = engine::Easing::outExpo, .y = i == chosen ? crayonY - rise : crayonY});
  }
}

void DrawLayer::addTick() {
  const auto tick =
      lib::ui::newButton({.image = "assets/images/scene/common/confirm1.png",
                          .onEvent = WidgetHelper::tapThen(ctx_, [this](lib::ImageButton& button) {
                            WidgetHelper::releaseAnimate(ctx_, button, guard([this] { dispatch(Finished{}); }));
                          })});
  tick->name = "tick";
  tick->setPosition(draw_layer::tickPlace);
  insert(tick);
}

void DrawLayer::show(double milliseconds) {
  setVisible(true);
  ctx_.transMgr.cancel(*this);
  ctx_.transMgr.to(*this, {.time = milliseconds, .alpha = 1});
}

void DrawLayer::hide(double milliseconds) {
  ctx_.transMgr.cancel(*this);
  ctx_.transMgr.to(*this, {.time = milliseconds, .alpha = 0, .onComplete = [](auto& self) { self.setVisible(false); }});
}

std::shared_ptr<SpineAnimation> DrawLayer::clonePainting() const {
  return std::make_shared<SpineAnimation>(file_, [file = file_, painted = pieces_](const engine::skeleton::Slot& slot) {
    if (draw_layer::keepsColours(slot)) return draw_layer::fixedPiece(*file, slot);
    const auto piece = std::make_shared<ContainerObject>(*file, slot, PartOptions{}, nullptr);
    if (const auto paint = painted.at(slot.attachment->name)->getPaint()) piece->paint(paint);
    return std::static_pointer_cast<engine::DisplayObject>(piece);
  });
}

std::vector<engine::Bounds> DrawLayer::bodyBoxes() const {
  std::vector<engine::Bounds> boxes;
  for (const auto& [name, piece] : pieces_) {
    const engine::Bounds onScreen = piece->view()->contentBounds();
    engine::Bounds& box = boxes.emplace_back();
    box.add(figure_->toLocal({onScreen.xMin, onScreen.yMin}));
    box.add(figure_->toLocal({onScreen.xMax, onScreen.yMax}));
  }
  return boxes;
}

}  // namespace app
