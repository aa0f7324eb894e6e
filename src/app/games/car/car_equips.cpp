#include "app/games/car/car_equips.hpp"

#include <algorithm>

#include "app/games/car/car_rig.hpp"
#include "app/games/game_role.hpp"
#include "lib/app.hpp"
#include "lib/graphics/images.hpp"
#include "lib/graphics/particles.hpp"

namespace app {
namespace car_equips {

constexpr double idleSpeed = 50;  // below it, pipes and chimneys rest

// Figures.

constexpr const char* figures[] = {"airscrew1", "airscrew2", "airscrew3", "light_green", "light_red",
                                   "animal",    "face",      "guanzi",    "guanzi2"};

/// Returns the name of the skeleton that stands for a block.
std::string skeletonOf(const std::string& equip, const CarBlock& block) {
  const auto info = block.getBlockInfo();
  if (equip == "animal") return info[2];
  if (equip == "face") return info[1] + info[3];
  if (equip.starts_with("light_")) return "light/" + info[2];
  return equip;
}

/// Shows a skeleton. Most have one animation, which goes round and round.
class Figure : public CarEquip {
 public:
  void load(lib::Context& ctx, const std::string& skeleton) {
    role_ = GameRole::newRole(ctx, "car", *this, skeleton);
    role_->setVisible(true);
  }
  void startPlay() override {
    if (role_->spine->state.current(0) && !name.starts_with("airscrew")) return;  // only a propeller begins anew
    role_->playAnim("animation", {.loop = true});
  }
  void stopPlay() override { role_->resetAnim(); }
  void setPaused(bool paused) override { paused ? role_->spine->pause() : role_->spine->resume(); }

 protected:
  std::shared_ptr<GameRole> role_;
};

/// An exhaust pipe, which is lit when the car drives off.
class Pipe : public Figure {
 public:
  /// Lays the pipe onto its block: the flame is no part of that.
  void placeBy(const std::string& piece) {
    const auto* pipe = role_->spine->getChildByName(piece);
    if (!pipe) return;
    role_->setPosition({});
    role_->spine->setPosition({});
    role_->spine->setPosition(engine::Point{} - role_->toLocal(pipe->toContent({})));
    rest();
  }
  void startPlay() override {
    if (std::exchange(burns_, true)) return;
    role_->playAnim("dianhuo", {.onComplete = guard([this] {
                                  if (burns_) role_->playAnim("fire", {.loop = true});
                                })});
  }
  void stopPlay() override {
    if (std::exchange(burns_, false)) rest();
  }
  void update(double, double speed) override { speed < idleSpeed ? stopPlay() : startPlay(); }

 private:
  void rest() { role_->playAnim("animation"); }
  bool burns_ = false;
};

// Chimneys.

struct Stack {
  const char* name;
  engine::Point opening;  // from the middle of the block's picture
  double direction;       // in which the smoke leaves, in degrees clockwise from straight up
  double rate;            // particles a second
  bool smokesAtRest;      // then the rate follows the speed
  lib::ParticleType smoke;
};

const std::vector<Stack>& stacks() {
  static const std::vector<Stack> all = [] {
    const std::string folder = "assets/images/scene/particle/equips-";
    lib::ParticleType smoke{.pictures = {folder + "yan-1.png"},
                            .life = 1500,
                            .speed = 600,
                            .speedChange = -3,
                            .rotationSpread = 360,
                            .scale = 0.2,
                            .growth = 1.2,
                            .largestScale = 1.3,
                            .alpha = 0.5,
                            .fadeIn = 2,
                            .fadeOut = 2,
                            .fadeOutDelay = 100};
    lib::ParticleType fan = smoke;
    fan.pictures = {folder + "yan-2.png"};
    fan.speed = 750;
    fan.directionSpread = 30;
    fan.largestScale = 1;
    fan.fadeOutDelay = 200;
    lib::ParticleType bubbles = fan;
    bubbles.pictures.clear();
    for (const char* number : {"1", "2", "3", "4"}) bubbles.pictures.push_back(folder + "qipao-" + number + ".png");
    bubbles.life = 3000;
    bubbles.speed = 1200;
    bubbles.directionSpread = 100;
    bubbles.scale = 2;
    bubbles.growth = -1.5;
    bubbles.largestScale = lib::ParticleType().largestScale;
    bubbles.alpha = 0.7;
    return std::vector<Stack>{{"stack1", {0, -240}, 0, 40, false, smoke},
                              {"stack2", {123, -104}, 20, 40, false, fan},
                              {"stack3", {-204, -176}, -71, 35, true, bubbles}};
  }();
  return all;
}

const Stack* findStack(const std::string& name) {
  const auto found = std::ranges::find(stacks(), name, &Stack::name);
  return found == stacks().end() ? nullptr : &*found;
}

class Chimney : public CarEquip {
 public:
  /// The smoke flies in the car's coordinates, so that the car leaves it behind.
  void load(const Stack& stack, const CarBlock& block, double size, engine::Group& car) {
    stack_ = &stack;
    lib::app().images->newImageRect(*this, block.getBlockPath());
    opening_ = add<engine::Group>();
    opening_->setPosition(stack.opening);
    opening_->setRotation(stack.direction);
    lib::ParticleType type = stack.smoke;
    if (stack.smokesAtRest) {  // these are as large as their chimney
      type.scale *= size;
      type.growth *= size;
    }
    smoke_ = std::make_shared<lib::Particles>(type, int(stack.rate * type.life / 1000));
    car.insertAtBack(smoke_);
  }
  void startPlay() override { smokes_ = true; }
  void stopPlay() override { smokes_ = false; }
  void update(double milliseconds, double speed) override {
    const double strength = std::abs(speed);
    const double rate = strength >= idleSpeed ? stack_->rate : stack_->smokesAtRest ? strength / 2 : 0;
    smoke_->rate = smokes_ ? rate : 0;
    smoke_->comeFrom(*opening_);
    smoke_->update(milliseconds);
  }

 private:
  const Stack* stack_ = nullptr;
  std::shared_ptr<engine::Group> opening_;
  std::shared_ptr<lib::Particles> smoke_;
  bool smokes_ = false;
};

std::shared_ptr<CarEquip> create(lib::Context& ctx, CarRig& car, const std::string& name, const CarBlock& block,
                                 const engine::DisplayObject& target) {
  if (const Stack* stack = findStack(name)) {
    const auto chimney = std::make_shared<Chimney>();
    chimney->load(*stack, block, std::abs(target.xScale()), car);
    return chimney;
  }
  if (name.starts_with("guanzi")) {
    const auto pipe = std::make_shared<Pipe>();
    pipe->load(ctx, name);
    pipe->placeBy(name == "guanzi" ? "equips-guanzi-guanzi2" : "equips-guanzi2-guanzi3");
    return pipe;
  }
  const auto figure = std::make_shared<Figure>();
  figure->load(ctx, skeletonOf(name, block));
  return figure;
}

}  // namespace car_equips

std::string CarEquipMgr::checkEquip(const CarBlock& block) {
  const auto info = block.getBlockInfo();
  std::string name;
  if (info[0] == "pasters") name = info[1] == "boy" || info[1] == "girl" ? "face" : info[1];
  if (info[0] == "equips") name = info[1] + "_" + info[2];
  const bool isKnown = std::ranges::find(car_equips::figures, name) != std::end(car_equips::figures);
  return isKnown || car_equips::findStack(name) ? name : "";
}

CarEquipMgr::CarEquipMgr(lib::Context& ctx, CarRig& car, const engine::Group& blocks) {
  for (const auto& target : blocks.children()) {
    const CarBlock block{target->name};
    const std::string name = checkEquip(block);
    if (name.empty()) continue;
    const auto equip = car_equips::create(ctx, car, name, block, *target);
    equip->name = name;
    equip->setPosition(target->position() - car.getBody().position());
    equip->setScale(target->xScale(), std::abs(target->yScale()));
    equip->setRotation(target->rotation());
    equip->setBoxless(true);
    car.getBody().insert(equip);
    equip->startPlay();
    equips_.push_back(equip);
  }
  if (equips_.empty()) return;
  frames_ = ctx.eachFrame([this, &car](double milliseconds) {
    for (const auto& equip : equips_) equip->update(milliseconds, car.getSpeed());
  });
  pauses_ = ctx.onPauseChanged([this](bool paused) {
    for (const auto& equip : equips_) equip->setPaused(paused);
  });
}

CarEquips CarEquipMgr::getAlarm() const {
  CarEquips lights;
  std::ranges::copy_if(equips_, std::back_inserter(lights),
                       [](const auto& equip) { return equip->name.find("light") != std::string::npos; });
  return lights;
}

void CarEquipMgr::setAlarm(bool open) {
  for (const auto& light : getAlarm()) open ? light->startPlay() : light->stopPlay();
}

}  // namespace app
