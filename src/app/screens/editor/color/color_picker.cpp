/*
 * Builds the drawing tools from a layout and keeps one shared brush in step with them. Pen taps,
 * brush choices and slider moves end in the same step, which writes the tools to the brush, moves
 * the size bubble and redraws the preview. The constructor chooses a pen last, since that step
 * needs slider, bubble and preview to exist.
 */
#include "app/screens/editor/color/color_picker.hpp"

#include <utility>

#include "app/character/draw_config.hpp"
#include "app/layout/layout_loader.hpp"
#include "app/screens/editor/editor_sounds.hpp"
#include "lib/app.hpp"
#include "lib/touch/tap.hpp"

namespace app {
namespace color_picker {

constexpr double pitch = 120;                   // from one pen to the next
constexpr double restingX = 28, currentX = 92;  // from the left edge of the screen to a pen's middle

}  // namespace color_picker

ColorPicker::ColorPicker(lib::Context& ctx, std::shared_ptr<BaseBrush> brush, size_t selected)
    : ctx_(ctx), tools_{.brush = std::move(brush), .pen = selected} {
  name = "colorPicker";
  const auto layout = LayoutLoader::createLayoutNode("scene_draw2");
  insert(layout);
  lib::addTouchBlocker(*layout->getChild("bgToolbar"));
  addPens(*layout);
  addBrushSelector(*layout);
  addSlider(*layout);
  choosePen(tools_.pen);
}

void ColorPicker::addPens(LayoutNode& layout) {
  const auto& screen = lib::app().screen;
  const double top = layout.getChild("bgToolbar")->contentBounds().yMax - 24;  // a little behind the toolbar
  const double height = screen.b - top;

  const auto column = std::make_shared<engine::Group>();
  for (size_t pen = 0; pen < DrawConfig::colors().size(); ++pen) addPen(*column, pen);
  mark_ = addPenMark(*pens_.at(tools_.pen));

  const auto list = add<lib::DragableScrollView>(lib::ScrollOptions{.width = 400,
                                                                    .height = height,
                                                                    .direction = lib::Direction::vertical,
                                                                    .padding = {20, 20},
                                                                    .dragDisabled = true});
  list->insertContent(column);
  list->render();
  // Lines the pens' cells up with the left screen edge. Their offset is measured while the list is
  // still unplaced, so it must be read before the move: a cell at -200 with the edge at -50 puts
  // the list at 150.
  list->setPosition(screen.l - pens_.front()->parent()->toContent({}).x, top + height / 2);
  list->toBack();

  const auto base = layout.getChild("bgColorBar");
  // Goes behind the list, which has itself just gone behind the toolbar.
  insertAtBack(base);
  base->setSize(base->width(), height);
  base->setY(list->y());
}

void ColorPicker::addPen(engine::Group& column, size_t pen) {
  using namespace color_picker;
  const auto cell = column.add<engine::Group>();
  cell->name = "pen" + std::to_string(pen + 1);
  cell->setY(static_cast<double>(pen) * pitch);
  pens_.push_back(cell->add<engine::Group>());
  // Only this inner group slides when the pen is chosen; the cell and its touch area stay.
  pens_.back()->setX(restingX);
  addPenImage(*pens_.back(), pen);

  // The area is a hair shorter than the pitch, so neighbours share no edge: one ends at 59.99, the
  // next starts at 60.
  const auto area = lib::newTouchArea(*cell, {0, -pitch / 2, 170, pitch / 2 - 0.01});
  const auto tapped = [this, pen] {
    editorSounds(ctx_).colorPick();
    choosePen(pen);
  };
  lib::Component::add<lib::Tap>(*area, {.onTapEnded = tapped});
}

void ColorPicker::addBrushSelector(LayoutNode& layout) {
  brushSelector_ = layout.getChild<engine::Group>("brush")->add<BrushSelector>(ctx_);
  brushSelector_->listen<BrushSelector::SelectBrush>([this](auto& choice) {
    tools_.brushName = choice.preset;
    applyTools();
  });
}

void ColorPicker::addSlider(LayoutNode& layout) {
  bubble_ = layout.getChild<LayoutNode>("brush-size");
  bubble_->centering();
  bubble_->setAlpha(0);
  const auto window = bubble_->getChild<engine::Group>("size");
  preview_ = window->add<BrushPreview>(infoOf(*window).width, infoOf(*window).height);

  const std::string folder = "assets/images/scene/draw/buttons/";
  slider_ = layout.getChild<engine::Group>("slider")->add<Slider>(
      Slider::Options{.top = folder + "sizeBttn2.png", .bottom = folder + "sizeBase2.png"});
  const auto fadeBubble = [this](double alpha) {
    ctx_.transMgr.cancel(*bubble_);
    ctx_.transMgr.to(*bubble_, {.time = 200, .alpha = alpha});
  };
  slider_->setSliderValue(0.5);
  slider_->onPress = [fadeBubble] { fadeBubble(1); };
  slider_->onMove = [this] { applyTools(); };
  slider_->onRelease = [fadeBubble] { fadeBubble(0); };
}

void ColorPicker::choosePen(size_t pen) {
  const auto shift = [this](engine::Group& image, double x) {
    ctx_.transMgr.cancel(image);
    ctx_.transMgr.to(image, {.time = 250, .easing = engine::Easing::outExpo, .x = x});
  };
  // The old pen goes back first. If the same pen is chosen again, the second shift cancels this
  // one and the pen stays out.
  shift(*pens_[std::exchange(tools_.pen, pen)], color_picker::restingX);
  shift(*pens_[pen], color_picker::currentX);
  // The one mark moves into the chosen pen's group, behind its image, and so slides along with it.
  pens_[pen]->insertAtBack(mark_);
  tools_.tint(*mark_);
  applyTools();
}

void ColorPicker::applyTools() {
  // The slider's value runs against the size: 0.25 gives 0.75.
  tools_.size = 1 - slider_->value();
  tools_.apply();
  // Goes through content coordinates, as bubble and slider knob have different parents.
  bubble_->setY(bubble_->parent()->toLocal(slider_->top->toContent({})).y);
  preview_->refresh(*tools_.brush);
}

}  // namespace app
