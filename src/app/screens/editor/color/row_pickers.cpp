#include "app/screens/editor/color/row_pickers.hpp"

#include <utility>

#include "app/layout/layout_loader.hpp"
#include "lib/app.hpp"
#include "lib/graphics/images.hpp"
#include "lib/time/slide_toggle.hpp"
#include "lib/touch/tap.hpp"

namespace app::rows {
namespace {

constexpr double penPitch = 150, paperPitch = 200;
constexpr lib::ScrollPadding padding{20, 20};

/// Shows the child that there is more than fits the screen.
void showAll(lib::DragableScrollView& list) { list.roll(500, 1000); }

}  // namespace

ColorPicker::ColorPicker(lib::Context& ctx, std::shared_ptr<BaseBrush> brush, std::shared_ptr<Slider> slider)
    : ctx_(ctx),
      tools_{.brush = std::move(brush)},
      slider_(std::move(slider)),
      toolbar_(LayoutLoader::createLayoutNode("scene_draw")) {
  name = "penRow";
  const auto base = toolbar_->getChild("bgColorBar");
  const double left = lib::app().screen.l;
  const double width = toolbar_->getChild("bgToolbar")->contentBounds().xMin + 40 - left;  // reaches behind the toolbar
  initialize(static_cast<int>(DrawConfig::colors().size()),
             {.list = {.width = width, .height = base->height(), .padding = padding, .dragDisabled = true}});
  picker->setPosition(left + width / 2, base->y());
  showAll(*picker);

  insertAtBack(base);
  base->setSize(width, base->height());
  base->setX(picker->x());
  insert(toolbar_);
  lib::addTouchBlocker(*toolbar_->getChild("bgToolbar"));
  toolbar_->getChild<LayoutNode>("hide-btn")->centering();
  toolbar_->getChild<engine::Group>("slider")->insert(slider_);
  slider_->onMove = guard([this](Slider& moved) {
    tools_.size = moved.value();
    tools_.applySize();
  });
  slider_->setSliderValue(0.5);
}

void ColorPicker::onCellRender(int index) {
  const size_t pen = index - 1;
  const auto cell = pens_.emplace_back(view->add<engine::Group>());
  cell->name = "pen" + std::to_string(index);
  cell->setX((index - 0.5) * penPitch);
  cell->setScale(0.9);
  addPenImage(*cell, pen)->setRotation(-90);
  lib::Component::add<lib::Tap>(*cell, {.onTapEnded = [this, pen] { choosePen(pen); }});
}

void ColorPicker::choosePen(size_t pen) {
  if (!mark_) mark_ = addPenMark(*pens_[pen]);
  mark_->setRotation(-90);
  pens_[pen]->insertAtBack(mark_);
  tools_.pen = pen;
  tools_.tint(*mark_);
  tools_.apply();
}

void ColorPicker::show() { lib::objectTransIn(*toolbar_, {.y = 0, .transMgr = &ctx_.transMgr}); }

void ColorPicker::hide() { lib::objectTransOut(*toolbar_, {.y = toolbar_->height(), .transMgr = &ctx_.transMgr}); }

MaterialPicker::MaterialPicker(lib::Context& ctx) : ctx_(ctx) {
  const auto& screen = lib::app().screen;
  name = "paperRow";
  initialize(static_cast<int>(DrawConfig::fillColors().size()),
             {.list = {.width = screen.rw, .padding = padding, .dragDisabled = true}});
  mark_ = lib::app().images->newImageRect(*samples_.front(), "assets/images/scene/draw/paper_ring.png");
  mark_->name = "mark";
  shownY_ = screen.b - picker->height() / 2 - 16;
  setPosition(screen.cx, shownY_);
  showAll(*picker);
}

void MaterialPicker::onCellRender(int index) {
  const size_t paper = index - 1;
  const auto sample = samples_.emplace_back(addPaperSample(*view, paper, "patternbar.png"));
  sample->name = "paper" + std::string(DrawConfig::fillColors()[paper]);
  sample->setX((index - 0.5) * paperPitch);
  lib::Component::add<lib::Tap>(*sample, {.onTapEnded = [this, paper] { choose(paper); }});
}

void MaterialPicker::choose(size_t paper) {
  if (std::exchange(current_, paper) == paper) return;
  samples_[paper]->insert(mark_);
  dispatch(SetMaterial{getCurrent()});
}

void MaterialPicker::show() { lib::objectTransIn(*this, {.y = shownY_, .transMgr = &ctx_.transMgr}); }

void MaterialPicker::hide() {
  lib::objectTransOut(*this, {.y = lib::app().screen.b + 0.6 * height(), .transMgr = &ctx_.transMgr});
}

}  // namespace app::rows
