#include "app/games/game_character.hpp"

#include <filesystem>

namespace app {

std::string characterName(const CharacterSource& source) {
  return std::filesystem::path(source.folder).parent_path().filename();
}

std::shared_ptr<SpineMonster> spawnCharacter(engine::Group& parent, const CharacterSource& source,
                                             PartOptions options) {
  const auto monster =
      parent.add<SpineMonster>(CharacterDocument::load(source).value_or(CharacterDocument{}), std::move(options));
  monster->name = characterName(source);
  return monster;
}

}  // namespace app
