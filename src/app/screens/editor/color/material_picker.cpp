#include "app/screens/editor/color/material_picker.hpp"

#include <utility>

#include "app/character/draw_config.hpp"
#include "app/screens/editor/editor_sounds.hpp"
#include "engine/display/text.hpp"
#include "engine/run.hpp"
#include "lib/app.hpp"
#include "lib/graphics/display_ext.hpp"
#include "lib/graphics/images.hpp"
#include "lib/touch/tap.hpp"

namespace app {
namespace material_picker {

constexpr double pitch = 132;                   // from one sample to the next; they are higher, and so overlap
constexpr double restingX = 40, currentX = 88;  // from the left edge of the screen to a sample's middle

}  // namespace material_picker

std::string paperName(size_t paper) { return "large/" + std::string(DrawConfig::fillColors()[paper]); }

std::shared_ptr<engine::Group> addPaperSample(engine::Group& parent, size_t paper, const std::string& card) {
  const std::string id(DrawConfig::fillColors()[paper]);
  const auto sample = parent.add<engine::Group>();
  lib::app().images->newImageRect(*sample, "assets/images/scene/draw/" + card);
  lib::app().images->newImageRect(*sample, DrawConfig::getTexturePath("thumbnail/" + id))->setPosition(-3, -3);
  if (lib::app().config.testMode) sample->add<engine::Text>(id, 0, 0, engine::Font::app, 20)->setColor({0, 0, 0});
  return sample;
}

MaterialPicker::MaterialPicker(lib::Context& ctx, size_t selected) : ctx_(ctx), current_(selected) {
  const auto& screen = lib::app().screen;
  name = "materialPicker";
  initialize(
      static_cast<int>(DrawConfig::fillColors().size()),
      {.list = {
           .width = 2 * reach, .height = screen.rh + 8, .direction = lib::Direction::vertical, .dragDisabled = true}});
  samples_.at(current_)->setX(material_picker::currentX);
  setPosition(screen.l - samples_[current_]->parent()->toContent({}).x, screen.cy);
}

void MaterialPicker::onCellRender(int index) {
  using namespace material_picker;
  const size_t paper = index - 1;
  const auto cell = view->add<engine::Group>();
  cell->name = "paper" + std::string(DrawConfig::fillColors()[paper]);
  cell->setY(index * pitch);
  cell->toBack();

  samples_.push_back(addPaperSample(*cell, paper, "thumbnail_bg.png"));
  samples_.back()->setX(restingX);

  // The samples overlap, their touch areas don't: a finger chooses one paper.
  const auto area = lib::newTouchArea(*cell, {0, -pitch / 2, 160, pitch / 2 - 0.01});
  lib::Component::add<lib::Tap>(*area, {.onTapEnded = [this, paper] { choose(paper); }});
}

void MaterialPicker::choose(size_t paper) {
  if (paper == current_) return;
  const auto shift = [this](engine::Group& sample, double x) {
    ctx_.transMgr.cancel(sample);
    ctx_.transMgr.to(sample, {.time = 250, .easing = engine::Easing::outExpo, .x = x});
  };
  shift(*samples_[std::exchange(current_, paper)], material_picker::restingX);
  shift(*samples_[paper], material_picker::currentX);
  editorSounds(ctx_).colorPick();
  dispatch(SetMaterial{getCurrent()});
}

void MaterialPicker::setIndicator(PartType type) {
  for (const auto& sample : samples_) {
    if (const auto old = sample->find("indicator")) old->remove();
    const auto mark =
        lib::app().images->newImageRect(*sample, "assets/images/scene/draw/" + traits(type).name + ".png");
    mark->name = "indicator";
    mark->setPosition(24, -2);
    mark->setScale(0.62);
    mark->setAlpha(0.4);
  }
}

}  // namespace app
