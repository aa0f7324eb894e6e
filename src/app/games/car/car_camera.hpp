#pragma once
// Follows the car along its road, and zooms out the further the car is above or below the height at which it began.

#include "app/games/car/background.hpp"
#include "app/games/car/car.hpp"
#include "levels/loader_manager.hpp"

namespace app {

class CarCamera : public levels::LevelCamera {
 public:
  /// Takes the car's present height as the one without zoom. The car must outlive the camera.
  CarCamera(engine::Group& view, const levels::LoaderManager& road, const Background&, Car&);

  /// Stops following.
  void pause() { stopTrack(); }

  void lockX(bool) override;
  void lockY(bool) override;
  void scaleBy(double amount, double speedRatio, std::function<void()> onComplete) override;
  void setAutoScale(bool automatic) override { isAutomatic_ = automatic; }

 protected:
  void step(double delta) override;
  engine::Point calculateOffset() const override;
  bool hasArrived(engine::Point offset) const override { return std::abs(offset.x) < 4 && std::abs(offset.y) < 4; }

 private:
  /// Returns the zoom for the car's present height.
  double heightZoom() const;
  void lock(bool lib::CameraLayerOptions::* axis, bool);

  Car& car_;
  const double restHeight_;
  bool isAutomatic_ = true;
};

}  // namespace app
