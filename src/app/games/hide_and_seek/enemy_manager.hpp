#pragma once
// The characters of one game of hide-and-seek: the child's own and some course samples. They are built and their
// pictures are loaded once, behind the curtain, so that neither a new round nor a new poster holds up a frame.

#include <vector>

#include "app/character/game_character.hpp"

namespace app::hide_and_seek {

struct Enemy {
  CharacterSource source;
  std::shared_ptr<SpineMonster> role;
  engine::TextureRef thumb;  // null when its folder has none; the poster then shows the character itself

  /// Adds its picture for the poster to the group, shrunk to fit a box, and named like the character.
  void addPicture(lib::Context&, engine::Group&, engine::Size box) const;
};

class EnemyManager {
 public:
  /// Builds `count` retired characters into `parent`. No sample has the same body as the child's own: a work that was
  /// built after a course could not be told from that course's sample.
  EnemyManager(lib::Context&, engine::Group& parent, const CharacterSource& own, size_t count);

  /// Recalls and returns `count` different characters in a random order. The child's own is always among them.
  std::vector<const Enemy*> draw(size_t count) const;

 private:
  void spawn(lib::Context&, engine::Group& parent, const CharacterSource&);

  std::vector<Enemy> rolesList_;  // the child's own comes first
};

}  // namespace app::hide_and_seek
