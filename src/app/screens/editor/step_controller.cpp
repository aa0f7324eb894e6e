#include "app/screens/editor/step_controller.hpp"

#include <utility>

#include "app/controls/animation.hpp"
#include "engine/run.hpp"
#include "engine/touch/touch.hpp"
#include "lib/app.hpp"
#include "lib/controls/confirm_button.hpp"
#include "lib/graphics/display_ext.hpp"
#include "lib/time/slide_toggle.hpp"
#include "lib/touch/touch_manager.hpp"

namespace app {
namespace step_controller {

constexpr double swapTime = 400, settleTime = 550;
constexpr double drumPause = 500;  // the longest pause between two taps that still are one drumming

std::string imageFile(const std::string& name) { return "assets/images/scene/common/" + name + ".png"; }

enum class Corner { left, right };

engine::Point placeIn(Corner corner, const engine::DisplayObject& button) {
  const lib::ScreenBox& screen = lib::app().screen;
  const double inset = 0.45 * button.width();
  return {corner == Corner::left ? screen.l + inset : screen.r - inset, screen.t + inset};
}

}  // namespace step_controller

StepController::StepController(lib::Context& scene, engine::Group& parent, bool skipsAttachStep)
    : scene_(scene), skipsAttachStep_(skipsAttachStep), view_(parent.add<engine::Group>()) {
  left_ = view_->add<engine::Group>();
  right_ = view_->add<engine::Group>();
  tab_ = view_->add<engine::Group>();
  addStepButtons();
  addGoButton();
  addHomeButton();
}

StepController::~StepController() { leftTopDetector_->remove(); }

std::shared_ptr<lib::ImageButton> StepController::addButton(engine::Group& parent, const std::string& name,
                                                            const std::string& image, std::function<void()> onRelease) {
  auto button = lib::ui::newButton({.image = step_controller::imageFile(image),
                                    .overScale = 0.95,
                                    .type = lib::ButtonType::button,
                                    .onEvent = WidgetHelper::tapThen(scene_, std::move(onRelease))});
  button->name = name;
  parent.insert(button);
  return button;
}

void StepController::addStepButtons() {
  using namespace step_controller;
  backstep_ = addButton(*left_, "backstep", "back", [this] { changeStep(Way::backward); });
  backstep_->setPosition(placeIn(Corner::left, *backstep_));
  backstep_->setVisible(false);

  nextstep_ = addButton(*right_, "nextstep", "next", [this] {
    scene_.transMgr.cancel(*nextstep_->face);
    nextstep_->face->setScale(1);
    changeStep(Way::forward);
  });
  nextstep_->setPosition(placeIn(Corner::right, *nextstep_));
  nextstep_->setAlpha(0);
  Animation::breath(*nextstep_->face, 600, 0.1, &scene_.transMgr);
}

void StepController::addGoButton() {
  const auto confirm = [this] {
    if (!checkCanTrigger()) return;
    engine::run().touches->takeAway();
    onFinish();
  };
  const auto pulse = [this] { Animation::breath(*go_, 500, 0.12, &scene_.transMgr); };
  const auto rest = [this] {
    scene_.transMgr.cancel(*go_);
    go_->setScale(1);
  };
  go_ = lib::widget::newNeedToConfirmButton2(scene_, {.time = 9000,
                                                      .img = step_controller::imageFile("next"),
                                                      .imgConfirm = step_controller::imageFile("confirm1"),
                                                      .onComfirm = scene_.guard(confirm),
                                                      .onFirstTap = scene_.guard(pulse),
                                                      .onResume = rest});
  go_->name = "go";
  go_->setPosition(nextstep_->position());
  go_->setVisible(false);
  right_->insert(go_);
}

void StepController::addHomeButton() {
  using namespace step_controller;
  const auto home = view_->add<engine::Group>();
  addButton(*home, "back", "back1", [this] {
    if (!drumming_) onHomeBack();
  });
  const engine::Point shown = placeIn(Corner::left, *home) + engine::Point{1.5 * home->width(), 0};
  const engine::Point hidden{shown.x, lib::app().screen.t - 0.6 * home->height()};
  home->setPosition(shown);
  backTrigger_ = WidgetHelper::addLeftTopHiddenTrigger(
      scene_, *tab_, *home, {.init = shown, .hide = hidden, .buttonType = lib::ButtonType::button});
  backTrigger_.hide();

  const auto shownBox = lib::newTouchArea(*view_, home->contentBounds());
  leftTopDetector_ = WidgetHelper::addScreenHiddenDetect({shownBox, backTrigger_.trigger},
                                                         scene_.guard([this] { backTrigger_.hide(); }));
  leftTopDetector_->listen<engine::TouchEvent>([this](const engine::TouchEvent& touch) {
    if (touch.phase != engine::TouchPhase::began) return;
    drumming_ = touch.time - std::exchange(lastTouch_, touch.time) < drumPause;
  });
}

void StepController::setCurrentStep(Step step, bool trigger) {
  control_.setStep(static_cast<int>(step));
  step_ = step;
  if (trigger) applyStep();
}

void StepController::next() {
  control_.forward();
  applyStep();
}

void StepController::changeStep(Way way) {
  using namespace step_controller;
  // A finger can hold a button that slides away, and lift when the step is another one.
  const bool isChanging = control_.getStep() != static_cast<int>(step_);
  if (isChanging || (way == Way::forward && !offersNext_) || !checkCanTrigger()) return;
  do {
    if (way == Way::forward)
      control_.forward();
    else
      control_.backward();
  } while (skipsAttachStep_ && control_.getStep() == static_cast<int>(Step::attach));

  const auto blocker = lib::newTouchBlocker(*view_);
  engine::run().touches->takeAway();
  hide();
  scene_.timerMgr.setTimeout(swapTime, [this] {
    show();
    applyStep();
  });
  scene_.timerMgr.setTimeout(swapTime + settleTime, [blocker] { blocker->remove(); });
}

void StepController::applyStep() {
  step_ = static_cast<Step>(control_.getStep());
  // The way back ends at the second step, because a new head would take the whole face with it.
  backstep_->setVisible(step_ == Step::attach || step_ == Step::combine);
  tab_->setVisible(!backstep_->visible());
  setCanGoToNextStep(true);
  setCanFinish(true);
  onStep(step_);
}

void StepController::setCanGoToNextStep(bool can) {
  offersNext_ = can && step_ < Step::combine && (!extraCheck_ || extraCheck_());
  nextstep_->setVisible(step_ < Step::combine);
  scene_.transMgr.cancel(*nextstep_);
  scene_.transMgr.to(*nextstep_, {.time = 150, .alpha = offersNext_ ? 1 : 0});
}

void StepController::setCanFinish(bool can) { go_->setVisible(can && step_ == Step::combine); }

void StepController::hide() {
  const double way = backstep_->width();
  lib::objectTransOut(*left_, {.x = -way, .transMgr = &scene_.transMgr});
  lib::objectTransOut(*right_, {.x = way, .transMgr = &scene_.transMgr});
  lib::objectTransOut(*tab_, {.y = -way, .transMgr = &scene_.transMgr});
  backTrigger_.cancelHide();
}

void StepController::show(double delay) {
  for (const auto& group : {left_, right_, tab_})
    lib::objectTransIn(*group, {.delay = delay, .x = 0, .y = 0, .transMgr = &scene_.transMgr});
}

}  // namespace app
