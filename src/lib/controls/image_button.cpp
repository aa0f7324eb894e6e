#include "lib/controls/image_button.hpp"

#include "lib/app.hpp"
#include "lib/graphics/display_ext.hpp"
#include "lib/graphics/images.hpp"
#include "lib/touch/button.hpp"
#include "lib/touch/kvt_button.hpp"

namespace lib {
namespace {

void addButtonComponent(ImageButton& button, const ButtonOptions& options) {
  const auto report = [&button](ButtonPhase phase) -> Button::Listener {
    return [&button, phase] {
      if (!button.stopReceiveTouchEvent) button.onEvent({phase, button});
    };
  };
  if (options.type == ButtonType::button)
    Component::add<Button>(button,
                           {.onPress = report(ButtonPhase::press),
                            .onRelease = report(ButtonPhase::release),
                            .ensure = options.ensureReleased ? report(ButtonPhase::release_out) : Button::Listener(),
                            .overScale = options.overScale,
                            .filter = options.filter});
  else
    Component::add<KVTButton>(button, {.onPress = report(ButtonPhase::press),
                                       .onRelease = report(ButtonPhase::release),
                                       .overScale = options.overScale,
                                       .tap = options.canMoved,
                                       .filter = options.filter});
}

std::shared_ptr<ImageButton> newButtonOf(const std::vector<FaceImage>& images, const ButtonOptions& options) {
  auto button = std::make_shared<ImageButton>();
  button->insert(button->face);
  for (const FaceImage& entry : images) {
    const auto image = app().images->newImageRect(*button->face, entry.name);
    image->setPosition(entry.offsetX, entry.offsetY);
    image->setScale(entry.xScale, entry.yScale.value_or(entry.xScale));
    image->setColor(options.defaultColor);
  }
  button->face->setScale(options.defaultScale);
  if (options.label) {
    button->label = *options.label;
    button->setText(options.label->text);
  }
  button->onEvent = options.onEvent;
  addButtonComponent(*button, options);
  return button;
}

}  // namespace

void ImageButton::setText(const std::string& text) {
  label.text = text;
  if (!letters_) letters_ = add<engine::Group>();
  letters_->clear();
  const auto write = [&](double shift, engine::Color color) {
    letters_->add<engine::Text>(text, shift, shift + label.offset, label.font, label.size)->setColor(color);
  };
  if (label.emboss) {
    const bool bright = (label.textColor.r + label.textColor.g + label.textColor.b) / 3 > 127.f / 255;
    write(1.5, {1, 1, 1, (bright ? 20.f : 140.f) / 255});
    write(-1, {0, 0, 0, (bright ? 128.f : 20.f) / 255});
  }
  write(0, label.textColor);
}

std::shared_ptr<ImageButton> ui::newButton(const ButtonOptions& options) {
  auto button = newButtonOf({{options.image}}, options);
  if (!options.normalTouchBounds)
    newTouchArea(*button, engine::Bounds::around({}, {options.virtualTouchRange, options.virtualTouchRange}));
  return button;
}

std::shared_ptr<ImageButton> ui::newGroupButton(const ButtonOptions& options) {
  return newButtonOf(options.defaultList, options);
}

void stopChildrenTouch(engine::Group& group, bool stop) {
  for (const auto& child : group.children())
    if (auto* button = dynamic_cast<ImageButton*>(child.get())) button->stopReceiveTouchEvent = stop;
}

}  // namespace lib
