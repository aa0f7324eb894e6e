#pragma once
// Several buttons in the same place, of which one is showing. They are numbered from 1.
//
//   auto toggle = ui::newSwitchButton({.buttons = {{.image = bin, .onEvent = ...}, {.image = tick, .onEvent = ...}}});

#include "lib/controls/image_button.hpp"

namespace lib {

struct SwitchOptions {
  std::vector<ButtonOptions> buttons;
  bool swicthMode = false;  // if set, the next button grows into view
  bool autoSwitch = true;   // if set, a release shows the next button and then calls `onEvent`
};

class SwitchButton : public engine::Group {
 public:
  explicit SwitchButton(const SwitchOptions&);
  const char* kind() const override { return "switch"; }

  int curIdx() const { return curIdx_; }
  ImageButton& button(int idx) const { return *buttons_.at(idx - 1); }

  /// Shows the next button. At the last one it does nothing.
  void switchToNext();
  /// Shows the previous button, and cancels a press in progress. At the first one it does nothing.
  void switchBack();
  /// Shows a button at once. A number that no button has hides them all.
  void setDefault(int idx);
  /// An untouchable switch still swallows touches, but neither switches nor calls back.
  void setTouchable(bool touchable) { stopChildrenTouch(*this, !touchable); }

 private:
  std::vector<std::shared_ptr<ImageButton>> buttons_;
  const bool pops_;
  int curIdx_ = 1;
};

namespace ui {
inline std::shared_ptr<SwitchButton> newSwitchButton(const SwitchOptions& options) {
  return std::make_shared<SwitchButton>(options);
}
}  // namespace ui

}  // namespace lib
