#include "app/games/car/car.hpp"

#include "engine/run.hpp"
#include "lib/math/numbers.hpp"

namespace app {
namespace car {

constexpr double topSpeed = 160, speedStep = 600, fastStep = 1800;  // steps are for a second
constexpr double hop = 220, hopSpeed = 941;                         // the impulse, and the speed upwards that it gives
constexpr double turnTime = 360;                                    // ms
constexpr double finishSpeed = 500;

}  // namespace car

Car::Car(lib::Context& ctx, const CarSource& source, const CarOptions& options) : CarRig(source, options), ctx_(ctx) {
  name = "car";
}

void Car::start() {
  equips_.emplace(ctx_, *this, *blocks_);
  CarRig::start();
  listen<engine::TouchEvent>([this](auto& event) { return touch(event); });
  const auto watch = [this](engine::DisplayObject& part) {
    part.listen<engine::Collision>([this](auto& collision) { noteContact(collision); });
  };
  watch(getBody());
  for (const Member& wheel : getWheels()) watch(*wheel.object);
}

// Driving.

void Car::drive(double delta) {
  if (!hasPhysics()) return;
  if (onStopped_) return runToGoal();
  const double goal = isPower_ ? driveDir_ * maxSpeed_ : 0, step = speedStep_ * delta / 1000;
  driveSpeed_ += std::clamp(goal - driveSpeed_, -step, step);
  if (underControl_) setSpeed(driveSpeed_ * speedScale_);
  if (!isTurning()) return;
  turning_ -= delta;
  turnUpright();
}

void Car::setControllable(bool controllable) {
  underControl_ = controllable;
  if (!controllable) setSpeed(0);
}

void Car::speedUp(double delta) {
  maxSpeed_ = car::topSpeed + 0.2 * delta;
  speedStep_ = delta == 0 ? car::speedStep : car::fastStep;
}

void Car::setSpeed(double speed) {
  wheelSpeed_ = speed;
  for (const Member& wheel : getWheels()) wheel.body->setTorque(speed * wheel.speedRatio / (RATE * RATE));
}

void Car::stopImmediately() {
  driveSpeed_ = 0;
  setSpeed(0);
  setLinearSpeed({});
  for (const Member& member : members()) member.body->setAngularVelocity(0);
}

void Car::roll(double speed) {
  for (const Member& member : members()) member.body->setVelocity({speed, member.body->velocity().y});
}

// Hopping.

void Car::turn() {
  bounce(-car::hop);
  turning_ = car::turnTime;
}

void Car::turnUpright() {
  // The car turns as one stiff body, and no longer turns at the end.
  const double turn = isTurning() ? -10 * std::remainder(getChassis().rotation(), 360) : 0;
  const engine::Point centre = massCentre();
  engine::Point speed;
  for (const Member& member : members()) speed = speed + member.body->velocity() * (member.body->mass() / getMass());
  speed.y = std::max(speed.y, -car::hopSpeed);
  for (const Member& member : members()) {
    const engine::Point arm = (member.body->massCentre() - centre) * engine::toRadians(turn);
    member.body->setVelocity(speed + engine::Point{-arm.y, arm.x});
  }
  members()[0].body->setAngularVelocity(turn);
  members()[1].body->setAngularVelocity(turn);
}

bool Car::touch(const engine::TouchEvent& event) {
  const bool hits = std::ranges::any_of(
      members(), [&](const Member& member) { return member.object->contentBounds().contains(event.point()); });
  if (event.phase != engine::TouchPhase::began || !hits || !underControl_ || isInTheAir() || isTurning()) return false;
  turn();
  engine::run().touches->setFocus(*this, event.id);  // the end of a tap must not release the drive
  return true;
}

void Car::noteContact(engine::Collision& collision) {
  // A contact may be older than the count.
  touchCount_ = std::max(0, touchCount_ + (collision.phase == engine::Collision::Phase::began ? 1 : -1));
  dispatch(collision);
}

// The finish.

void Car::stop(engine::DisplayObject& goal, std::function<void()> onStopped) {
  isPower_ = false;
  turning_ = 0;
  driveSpeed_ = 0;
  setControllable(false);
  goal_ = goal.weak();
  onStopped_ = std::move(onStopped);
}

void Car::runToGoal() {
  constexpr double closeEnough = 10;
  const auto goal = goal_.lock();
  const double direction = members()[0].body->velocity().x < 0 ? -1 : 1;
  const double way = goal ? (goal->contentBounds().xMin - getBody().toContent({}).x) * direction : 0;
  if (way > closeEnough) return roll(direction * car::finishSpeed);
  stopImmediately();
  std::exchange(onStopped_, nullptr)();
}

void Car::resetStatus() {
  onStopped_ = nullptr;
  isPower_ = false;
  turning_ = 0;
  speedUp(0);
  setControllable(true);
}

}  // namespace app
