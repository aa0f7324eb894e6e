#include "app/games/car/car_camera.hpp"

#include "lib/app.hpp"

namespace app {
namespace car_camera {

constexpr const char* roadLayers[] = {"behind", "grounds", "front", "balloons"};
constexpr engine::Point fromMiddle{-300, 300};  // where on the screen the focus is held
constexpr double zoomRatio = 0.03, backRatio = 0.01;

}  // namespace car_camera

CarCamera::CarCamera(engine::Group& view, const levels::LoaderManager& road, const Background& background, Car& car)
    : LevelCamera(view), car_(car), restHeight_(car.getChassis().y() + car_camera::fromMiddle.y) {
  glideGrowth = 1.05;
  background.addToCamera(*this);
  addLayer("behind", road.behind);
  addLayer("grounds", road.grounds);
  addLayer("front", road.front);
  addLayer("balloons", road.balloons);
  setFocus(car.getChassis());
  setPosition(position() + car_camera::fromMiddle);
}

engine::Point CarCamera::calculateOffset() const {
  const auto focus = getFocusObject();
  return focus ? position() - focus->toContent({}) : engine::Point{};
}

double CarCamera::heightZoom() const {
  return std::clamp(1 - 0.0001 * std::abs(car_.getChassis().y() - restHeight_), 0.5, 1.);
}

void CarCamera::step(double delta) {
  Camera::step(delta);
  if (isAutomatic_) scale("grounds", heightZoom(), car_.getChassis().toContent({}), car_camera::zoomRatio);
}

void CarCamera::scaleBy(double amount, double speedRatio, std::function<void()> onComplete) {
  isAutomatic_ = false;
  const auto focus = getFocusObject();
  scale("grounds", std::max(0.2, heightZoom() + amount), focus ? focus->toContent({}) : position(), speedRatio,
        std::move(onComplete));
}

void CarCamera::lockX(bool locked) { lock(&lib::CameraLayerOptions::lockX, locked); }
void CarCamera::lockY(bool locked) { lock(&lib::CameraLayerOptions::lockY, locked); }

void CarCamera::lock(bool lib::CameraLayerOptions::* axis, bool locked) {
  const bool wasLocked = getLayer("grounds")->*axis;
  for (const char* name : car_camera::roadLayers) getLayer(name)->*axis = locked;
  if (const auto focus = getFocusObject(); focus && wasLocked && !locked) faceTo(*focus, car_camera::backRatio);
}

}  // namespace app
