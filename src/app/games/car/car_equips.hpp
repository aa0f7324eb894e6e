#pragma once
// The blocks of a car that come alive: propellers turn, lights blink, passengers look out, pipes spit fire, and
// chimneys smoke. They ride on the car's body, and stand still while the context is paused.
//
//   name of the equipment     block
//   airscrew1 to airscrew3    pasters-airscrew1-...
//   guanzi, guanzi2           pasters-guanzi-...          exhaust pipes
//   stack1 to stack3          pasters-stack1-...          chimneys; the third one blows bubbles
//   light_green, light_red    equips-light-green-...
//   animal                    pasters-animal-NAME-...     shows the skeleton NAME
//   face                      pasters-boy-nil-NUMBER      shows the skeleton "boyNUMBER"; "girl" likewise

#include <memory>
#include <vector>

#include "app/works/cars.hpp"
#include "engine/display/object.hpp"
#include "lib/context.hpp"

namespace app {

class CarRig;

/// One of them. Its `name` is the name of the equipment.
class CarEquip : public engine::Group {
 public:
  virtual void startPlay() = 0;
  virtual void stopPlay() = 0;
  /// Lets time pass. `speed` is the car's.
  virtual void update(double /*milliseconds*/, double /*speed*/) {}
  virtual void setPaused(bool) {}
};
using CarEquips = std::vector<std::shared_ptr<CarEquip>>;

class CarEquipMgr {
 public:
  /// Makes the equipment of a car that is about to start, and lets it play. `blocks` are the blocks of its body.
  CarEquipMgr(lib::Context&, CarRig&, const engine::Group& blocks);

  /// Returns the lights.
  CarEquips getAlarm() const;
  /// Switches them on or off.
  void setAlarm(bool open);

  /// Returns the name of a block's equipment, which is empty for a block that has none.
  static std::string checkEquip(const CarBlock&);

 private:
  CarEquips equips_;
  engine::ScopedSubscription frames_, pauses_;
};

}  // namespace app
