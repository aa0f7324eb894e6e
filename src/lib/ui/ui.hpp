#pragma once
// Buttons made of pictures. They stand nowhere yet and play no sound.
//
//   auto home = ui::newButton({.image = "assets/images/scene/common/home.png", .onEvent = [this](ButtonEvent event) {
//     if (event.phase == ButtonPhase::press) sndMgr->tap();
//     if (event.phase == ButtonPhase::release) leave();
//   }});
//   view().insert(home);

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/display/text.hpp"
#include "lib/system/callback.hpp"
#include "lib/ui/button/filter.hpp"

namespace lib {

class ImageButton;

enum class ButtonPhase { press, release, release_out };
struct ButtonEvent {
  ButtonPhase phase;
  ImageButton& target;
};

/// The component that takes its touches.
enum class ButtonType { kvt_button, button };

/// One picture of a face.
struct FaceImage {
  std::string name;
  double xScale = 1;
  std::optional<double> yScale = {};  // none: as `xScale`
  double offsetX = 0, offsetY = 0;
};

struct ButtonLabel {
  std::string text;
  double size = 20, offset = 0;  // `offset`: downwards
  engine::Font font = engine::Font::systemBold;
  engine::Color textColor = {};
  bool emboss = false;
};

struct ButtonOptions {
  std::string image = {};                   // the face;
  std::vector<FaceImage> defaultList = {};  // or several pictures, and then only they take touches
  double defaultScale = 1;
  engine::Color defaultColor = {};
  double overScale = 0.96;  // while it is pressed
  std::optional<ButtonLabel> label = {};
  ButtonType type = ButtonType::kvt_button;
  bool canMoved = false;        // a cell of a paged grid: a finger that wanders off turns the page
  bool ensureReleased = false;  // a `button` also tells `release_out`
  Filter filter = {};
  double virtualTouchRange = 200;  // side of a square that takes touches, however small the face
  bool normalTouchBounds = false;  // no such square
  Callback<ButtonEvent> onEvent = {};
};

class ImageButton : public engine::Group {
 public:
  const char* kind() const override { return "button"; }
  void setText(const std::string&);

  /// Callers may add to it: a cell's picture, a mark.
  const std::shared_ptr<engine::Group> face = std::make_shared<engine::Group>();
  Callback<ButtonEvent> onEvent;
  /// It still takes the finger and shrinks, but tells nothing.
  bool stopReceiveTouchEvent = false;
  ButtonLabel label;

 protected:
  void onRemove() override { onEvent = {}; }

 private:
  std::shared_ptr<engine::Group> letters_;
};

namespace ui {

std::shared_ptr<ImageButton> newButton(const ButtonOptions&);
/// With a face of `defaultList`.
std::shared_ptr<ImageButton> newGroupButton(const ButtonOptions&);

}  // namespace ui

/// Silences the buttons that lie directly in the group, or lets them tell again.
void stopChildrenTouch(engine::Group&, bool stop);

}  // namespace lib
