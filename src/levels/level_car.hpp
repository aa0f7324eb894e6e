#pragma once
// What triggers and actions need of a car game. Its host provides these to the `LevelActionContext`; in every other
// level they are missing, and actions that need one do nothing.

#include "levels/triggers/parser.hpp"
#include "lib/graphics/camera.hpp"

namespace levels {

class LevelCar : public TriggerCar {
 public:
  virtual engine::DisplayObject& getBody() const = 0;
  virtual engine::DisplayObject& getChassis() const = 0;
  /// Returns how strongly the wheels are driven: up to 160 to the right, and down to -160 to the left.
  virtual double getSpeed() const = 0;
  virtual bool isInTheAir() const = 0;

  /// 1 is normal, and -1 lets the car fall upwards.
  virtual void setGravityScale(double) = 0;
  /// Brakes the turning of the wheels.
  virtual void setCarDamping(double) = 0;
  virtual void resetCarDamping() = 0;
  virtual void setLinearSpeed(engine::Point) = 0;

  /// Presses or releases the drive, as a finger does.
  virtual void setPower(bool) = 0;
  /// Sets the way to drive: -1 is left and 1 is right.
  virtual void setDriveDir(int direction) = 0;
  /// Multiplies the speed of the drive; 1 is normal.
  virtual void setSpeedScale(double) = 0;
  /// Raises the top speed by a fifth of `delta`, and trebles the acceleration. 0 restores both.
  virtual void speedUp(double delta) = 0;
  virtual void stopImmediately() = 0;
};

class LevelCamera : public lib::Camera {
 public:
  using Camera::Camera;

  // These hold the road on one axis. When it is let go again, the camera glides back to its focus.
  virtual void lockX(bool) = 0;
  virtual void lockY(bool) = 0;
  /// Zooms by an amount between -1 and 1 from the usual, and stays there until `setAutoScale`. `speedRatio` is as for
  /// `Camera`.
  virtual void scaleBy(double amount, double speedRatio, std::function<void()> onComplete) = 0;
  /// Lets the car's height decide the zoom again, or not.
  virtual void setAutoScale(bool) = 0;
};

class LevelCarGame {
 public:
  virtual ~LevelCarGame() = default;
  /// Gives the drive to the child, or takes it away.
  virtual void setCarControllable(bool) = 0;
  /// Ends the drive, as at the end of the road.
  virtual void finish() = 0;
  /// Silences the sirens of the car's lights.
  virtual void fadeOutAlarm() = 0;
};

}  // namespace levels
