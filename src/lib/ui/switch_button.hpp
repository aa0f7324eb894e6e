#pragma once
// Several buttons in one place, of which one shows. They count from 1.
//
//   auto toggle = ui::newSwitchButton({.buttons = {{.image = bin, .onEvent = ...}, {.image = tick, .onEvent = ...}}});

#include "lib/ui/ui.hpp"

namespace lib {

struct SwitchOptions {
  std::vector<ButtonOptions> buttons;
  bool swicthMode = false;  // the next button pops in
  bool autoSwitch = true;   // a release shows the next button before it is told
};

class SwitchButton : public engine::Group {
 public:
  explicit SwitchButton(const SwitchOptions&);
  const char* kind() const override { return "switch"; }

  int curIdx() const { return curIdx_; }
  ImageButton& button(int idx) const { return *buttons_.at(idx - 1); }

  // Neither goes round at the ends.
  void switchToNext();
  /// A press in progress ends untold.
  void switchBack();
  /// A number that no button has hides them all.
  void setDefault(int idx);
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
