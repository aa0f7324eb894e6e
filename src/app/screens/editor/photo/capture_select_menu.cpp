#include "app/screens/editor/photo/capture_select_menu.hpp"

#include "app/layout/psd_ui_manager.hpp"
#include "engine/device/camera.hpp"
#include "engine/device/device.hpp"
#include "engine/run.hpp"
#include "lib/app.hpp"

namespace app {
namespace {

bool offersCamera() {
  const engine::Device& device = *engine::run().device;
  return device.platform != "android" && (device.simulator || device.camera->count() > 0);
}

}  // namespace

CaptureSelectMenu::CaptureSelectMenu(lib::Context& ctx, const Choices& choices) : Trans(ctx) {
  name = "selectMenu";
  setVisible(false);
  lib::addDimmer(*this);
  const PsdUiManager ui(ctx, *this, "camera_or_select_photo");
  ui.getLayout()->centering();
  ui.getLayout()->setPosition(lib::app().screen.cx, lib::app().screen.cy);
  extend(ui.getLayout());

  const auto wire = [&](const std::string& path, const lib::Callback<>& onChoice) {
    const auto choose = [this, onChoice] {
      if (!visible()) return;  // a photo has come while the button was held
      setVisible(false);
      onChoice();
    };
    return ui.registerButton(path, ctx.guard([&ctx] { ctx.sndMgr->tap(); }), guard(choose));
  };
  wire("board/close", choices.onClose);
  const auto cameraEntry = wire("take_photo", choices.onTakePhoto);
  const auto albumEntry = wire("select_photo", choices.onSelectPhoto);
  if (offersCamera()) return;
  cameraEntry->setVisible(false);
  albumEntry->setX((cameraEntry->x() + albumEntry->x()) / 2);
}

void CaptureSelectMenu::show() {
  setVisible(true);
  resetTransforms();
  popup();
}

}  // namespace app
