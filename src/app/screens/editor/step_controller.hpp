#pragma once
// The buttons in the top corners: to the next step and the one before, the go button that wants two taps, and the way
// back to the menu, which hides behind a tab. That way drops the build, so its button comes down beside the tab, where
// fingers that drum on the tab don't meet it.

#include <functional>

#include "app/controls/widget_helper.hpp"
#include "app/screens/editor/step.hpp"
#include "lib/controls/switch_button.hpp"
#include "lib/logic/step_control.hpp"
#include "lib/touch/base_button.hpp"

namespace app {

class StepController {
 public:
  /// Puts the buttons on top of `parent`. Begin with `setCurrentStep`.
  StepController(lib::Context& scene, engine::Group& parent, bool skipsAttachStep);
  ~StepController();

  /// Is asked when the next, backstep or go button is released. On false the button does nothing.
  std::function<bool()> checkCanTrigger = [] { return true; };
  /// A step begins. After a button this comes 400 ms later, and the screen takes no touches until the editor has had
  /// another 550 ms to move its parts and lists.
  lib::Callback<Step> onStep;
  lib::Callback<> onFinish, onHomeBack;

  /// During a change this returns the old step until `onStep` is called.
  Step getCurrentStep() const { return step_; }
  /// Enters a step at once, and calls `onStep`. With `trigger` false it only notes the step, and prepares nothing.
  void setCurrentStep(Step, bool trigger = true);
  /// Enters the following step at once, whatever the buttons offer.
  void next();
  /// Fades the next button in or out. There is none from `Step::combine` on.
  void setCanGoToNextStep(bool);
  /// Whether the next button is on offer.
  bool checkNextStep() const { return offersNext_; }
  /// Sets a further condition for the next button, which is asked whenever the button is to be offered.
  void setExtraCheck(std::function<bool()> check) { extraCheck_ = std::move(check); }
  /// Shows or hides the go button. Only `Step::combine` has one.
  void setCanFinish(bool);

  /// Slide the buttons out of the screen and back, in 300 ms. They begin to come back after `delay` ms.
  void hide();
  void show(double delay = 0);
  /// The buttons ignore a hand that drums on, for up to 4 s.
  void ignoreDrumming() { lib::ignoreDrumming(*view_, 4000); }

 private:
  std::shared_ptr<lib::ImageButton> addButton(engine::Group& parent, const std::string& name, const std::string& image,
                                              std::function<void()> onRelease);
  void addStepButtons();
  void addGoButton();
  void addHomeButton();
  enum class Way { backward, forward };
  void changeStep(Way);
  void applyStep();

  lib::Context& scene_;
  const bool skipsAttachStep_;
  lib::StepControl control_{static_cast<int>(Step::play)};
  Step step_ = Step::face;
  std::function<bool()> extraCheck_;
  bool offersNext_ = false;

  const std::shared_ptr<engine::Group> view_;
  std::shared_ptr<engine::Group> left_, right_, tab_;  // these slide as wholes
  std::shared_ptr<lib::ImageButton> nextstep_, backstep_;
  std::shared_ptr<lib::SwitchButton> go_;
  WidgetHelper::HiddenTrigger backTrigger_;
  std::shared_ptr<engine::DisplayObject> leftTopDetector_;
  double lastTouch_ = 0;   // when a finger last came down anywhere, by the frame clock in ms
  bool drumming_ = false;  // it came down right after the one before
};

}  // namespace app
