#pragma once
// A good player for each game. They know only what the screen shows, and play from the game's start until its
// completion popup is open.

#include <map>
#include <string>
#include <vector>

#include "app/character/spine_monster.hpp"
#include "child.hpp"
#include "finger.hpp"
#include "lib/core/random.hpp"

namespace app {

/// Returns the visible characters at or below `root`.
inline std::vector<SpineMonster*> charactersIn(engine::DisplayObject& root) {
  std::vector<SpineMonster*> found;
  eachVisible(root, [&](engine::DisplayObject& object) {
    if (auto* monster = dynamic_cast<SpineMonster*>(&object)) found.push_back(monster);
  });
  return found;
}

/// Hide-and-shoot: throws at a character that is out whenever no tomato is in the air.
inline void shootWell(Finger& finger) {
  while (!finger.shown("gameEnd")) {
    const auto out = charactersIn(*engine::run().stage);
    if (out.empty() || finger.shown("tomato"))
      finger.wait(50);
    else
      finger.tap(out[lib::randomInt(0, out.size() - 1)]->contentBounds().centre());
  }
}

/// Tempo dancing: returns the faces of the targets that have this look, such as "ready".
inline std::vector<std::shared_ptr<engine::DisplayObject>> targetFaces(const Finger& finger, const std::string& look) {
  std::vector<std::shared_ptr<engine::DisplayObject>> found;
  if (engine::DisplayObject* targets = finger.shown("tipsGroup"))
    eachVisible(*targets, [&](engine::DisplayObject& object) {
      if (object.name == look) found.push_back(object.ref());
    });
  return found;
}

/// Tempo dancing: taps every target a tenth of a second after it is ready, and returns how many got which look.
inline std::map<std::string, int> danceWell(Finger& finger) {
  std::map<std::string, int> looks;
  for (const double end = engine::run().now + 200'000; engine::run().now < end && !finger.shown("gameEnd");) {
    const auto ready = targetFaces(finger, "ready");
    finger.wait(100);
    for (const auto& face : ready) {
      finger.quickTap(face->toContent({}));
      ++looks[face->name];
    }
  }
  return looks;
}

/// Hide-and-seek: remembers where everybody went.
class Seeker {
 public:
  struct Place {
    std::string group, frame, cover;
  };
  /// Maps the name of each character to its hiding place.
  using Hidden = std::map<std::string, const Place*>;

  explicit Seeker(Finger& finger) : finger_(finger) {}

  /// Returns who can be seen now, and where.
  Hidden inSight() const {
    Hidden found;
    for (const Place& place : places)
      if (auto* group = finger_.shown(place.group); group && isOpen(place))
        for (const SpineMonster* character : charactersIn(*group)) found[character->name] = &place;
    return found;
  }
  /// Returns the name on the poster; it is empty without a poster.
  std::string wanted() const {
    const auto* picture = static_cast<engine::Group*>(finger_.shown("wanted/role"));
    return picture ? picture->child(0).name : "";
  }

  /// Watches the characters show themselves and returns where they were, as the first poster comes.
  Hidden watchRound() {
    while (!inSight().empty()) finger_.wait(100);
    while (inSight().empty()) finger_.wait(100);
    finger_.wait(300);
    const Hidden seen = inSight();
    while (!inSight().empty()) finger_.wait(100);
    finger_.waitUntil("a poster", [this] { return !wanted().empty(); }, 1000);
    return seen;
  }
  /// Finds everybody, each after so many ms of thought, or as many as the time allows.
  void search(Hidden hidden, double thought) {
    const auto isOver = [this] { return finger_.shown("gameEnd") != nullptr; };
    while (!hidden.empty()) {
      finger_.waitUntil("the next poster", [&] { return hidden.contains(wanted()) || isOver(); }, 3000);
      const auto found = hidden.extract(wanted());
      finger_.wait(thought);
      if (isOver()) return;
      // Taps count only from the first poster's arrival on.
      const Place& place = *found.mapped();
      const double closed = finger_.find(place.cover).x();
      while (finger_.find(place.cover).x() == closed && !isOver()) finger_.tapOn(place.frame);
    }
    finger_.wait(400);
  }
  /// Plays a whole game and returns who hid in each round.
  std::vector<Hidden> playWell(double thought) {
    std::vector<Hidden> rounds;
    while (!finger_.shown("gameEnd")) search(rounds.emplace_back(watchRound()), thought);
    return rounds;
  }

  const std::vector<Place> places{{"window1/1", "frame1", "shelter1"}, {"window2/1", "frame2", "shelter2"},
                                  {"window3/1", "frame3", "shelter3"}, {"window4/1", "frame4", "shelter4"},
                                  {"window5/1", "frame5", "shelter5"}, {"door", "doorback", "door/shelter"}};

 private:
  bool isOpen(const Place& place) const { return finger_.find(place.frame).x() - finger_.find(place.cover).x() > 200; }

  Finger& finger_;
};

}  // namespace app
