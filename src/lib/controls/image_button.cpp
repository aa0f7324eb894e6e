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
    return [&button, phase](engine::TouchEvent& touch) {
      if (!button.stopReceiveTouchEvent) button.onEvent({phase, button, touch});
    };
  };
  if (options.type == ButtonType::kvt_button && !button.over) {
    Component::add<KVTButton>(button, {.onPress = report(ButtonPhase::press),
                                       .onRelease = report(ButtonPhase::release),
                                       .overScale = options.overScale,
                                       .tap = options.canMoved,
                                       .filter = options.filter});
    return;
  }
  auto& component = Component::add<Button>(
      button, {.onPress = report(ButtonPhase::press),
               .onRelease = report(ButtonPhase::release),
               .ensure = options.ensureReleased ? report(ButtonPhase::release_out) : Button::Listener(),
               .overScale = options.overScale,
               .filter = options.filter});
  if (!button.over) return;
  const auto show = [&button](bool pressed) {
    return [&button, pressed] {
      button.face->setVisible(!pressed);
      button.over->setVisible(pressed);
    };
  };
  component.sigRegister(Button::SIG_PRESS_VIEW, show(true));
  component.sigRegister(Button::SIG_RELEASE_VIEW, show(false));
}

std::shared_ptr<ImageButton> newButtonOf(const std::vector<FaceImage>& images, const ButtonOptions& options) {
  auto button = std::make_shared<ImageButton>();
  button->insert(button->face);
  const auto addFace = [&](engine::Group& face, const std::vector<FaceImage>& pictures) {
    addFaceImages(face, pictures, options.defaultColor);
    face.setScale(options.defaultScale);
  };
  addFace(*button->face, images);
  if (!options.overList.empty()) {
    button->over = button->add<engine::Group>();
    addFace(*button->over, options.overList);
    button->over->setVisible(false);
  }
  if (options.label) {
    button->label = *options.label;
    button->setText(options.label->text);
  }
  button->onEvent = options.onEvent;
  addButtonComponent(*button, options);
  return button;
}

}  // namespace

void addFaceImages(engine::Group& face, const std::vector<FaceImage>& images, engine::Color tint) {
  for (const FaceImage& entry : images) {
    const auto image = app().images->newImageRect(face, entry.name);
    image->setPosition(entry.offsetX, entry.offsetY);
    image->setScale(entry.xScale, entry.yScale.value_or(entry.xScale));
    image->setColor(tint);
  }
}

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

std::shared_ptr<engine::Text> ui::newLabel(engine::Group& parent, const LabelOptions& options) {
  const auto& [box, text, align, font, size, color] = options;
  const double x = align == engine::Align::left ? box.xMin : align == engine::Align::right ? box.xMax : box.centre().x;
  auto label = parent.add<engine::Text>(text, x, box.yMin, font, size);
  label->setAlign(align);
  label->setColor(color);
  label->translate(0, label->height() / 2);
  return label;
}

void stopChildrenTouch(engine::Group& group, bool stop) {
  for (const auto& child : group.children())
    if (auto* button = dynamic_cast<ImageButton*>(child.get())) button->stopReceiveTouchEvent = stop;
}

}  // namespace lib
