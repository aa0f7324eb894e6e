#pragma once
// The sounds of the games inside levels. They are loaded for as long as this object lives.
//
//   sounds.play("right1");
//   sounds.truckMove("truck_moving1");
//   sounds.setTruckMoveSpeed("truck_moving1", 0.5);

#include <string>

#include "engine/core/events.hpp"

namespace lib {
class Context;
}

namespace levels {

class ToySounds {
 public:
  /// The sounds pause with the owner.
  explicit ToySounds(lib::Context& owner);
  ToySounds(const ToySounds&) = delete;
  /// Stops the sounds, unless another game has loaded them too.
  ~ToySounds();

  void play(const std::string& key);
  /// Plays a sound unless it is playing, so that many calls in a row sound like one long noise.
  void keepPlaying(const std::string& key);
  void selectBlock() { play("select_block"); }
  void placeBlock() { play("place_block"); }
  void cancelBlock() { play("drop_block"); }

  // The noise of a vehicle, which goes on until it is stopped.
  void truckMove(const std::string& key);
  /// Makes the noise faster and higher: 0 is idling and 1 full speed.
  void setTruckMoveSpeed(const std::string& key, double speed);
  void truckStop(const std::string& key);

 private:
  engine::ScopedSubscription pauses_;
};

}  // namespace levels
