#include "levels/mini_games/toy_sounds.hpp"

#include "lib/app.hpp"
#include "lib/context.hpp"
#include "lib/sound/sound_list.hpp"

namespace levels {
namespace {

constexpr const char* toySoundKeys[] = {
    "select_block",  "place_block",  "drop_block",          "right1",
    "wrong1",        "handauge1",    "truck_close1",        "truck_moving1",
    "slider_stick1", "minigame_end", "minigame_train_beep", "minigame_train_move",
};

}  // namespace

ToySounds::ToySounds(lib::Context& owner) {
  auto& list = *lib::app().sounds;
  for (const char* key : toySoundKeys) list.load(key);
  pauses_ = owner.onPauseChanged([&list](bool paused) {
    for (const char* key : toySoundKeys) paused ? list.pause(key) : list.resume(key);
  });
}

ToySounds::~ToySounds() {
  for (const char* key : toySoundKeys) lib::app().sounds->remove(key);
}

void ToySounds::play(const std::string& key) { lib::app().sounds->play(key); }
void ToySounds::keepPlaying(const std::string& key) { lib::app().sounds->playIfNotPlaying(key); }
void ToySounds::truckMove(const std::string& key) { lib::app().sounds->playIfNotPlaying(key, {.loops = -1}); }

void ToySounds::setTruckMoveSpeed(const std::string& key, double speed) {
  for (const auto& noise : lib::app().sounds->live(key)) noise->setSpeed(0.8 + 0.5 * speed);
}

void ToySounds::truckStop(const std::string& key) { lib::app().sounds->stop(key); }

}  // namespace levels
