#include "app/character/game_character.hpp"

#include <filesystem>

namespace app {

std::shared_ptr<SpineMonster> spawnCharacter(lib::Context& ctx, engine::Group& parent, const CharacterSource& source) {
  const auto monster = loadCharacter(parent, source, PartOptions::playing());
  monster->own(ctx.onPauseChanged([&character = *monster](bool paused) {
    if (paused)
      character.pause();
    else
      character.resume();
  }));
  return monster;
}

std::shared_ptr<SpineMonster> loadCharacter(engine::Group& parent, const CharacterSource& source, PartOptions options) {
  const auto monster =
      parent.add<SpineMonster>(CharacterDocument::load(source).value_or(CharacterDocument{}), std::move(options));
  monster->name = std::filesystem::path(source.folder).parent_path().filename();
  return monster;
}

void retire(SpineMonster& character) {
  character.setVisible(false);
  character.spine().resetAnimation(0);
  character.stopUpdate();
}

void recall(SpineMonster& character) {
  character.setVisible(true);
  character.startUpdate();
}

}  // namespace app
