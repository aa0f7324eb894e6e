#include "app/games/hide_and_seek/enemy_manager.hpp"

#include <algorithm>

#include "app/works/course.hpp"
#include "engine/display/shapes.hpp"
#include "engine/graphics/texture.hpp"
#include "engine/run.hpp"
#include "lib/graphics/zoom.hpp"

namespace app::hide_and_seek {
namespace {

/// Returns the name of the character's body, or an empty text when it has none.
std::string bodyOf(const CharacterSource& source) {
  const auto document = CharacterDocument::load(source);
  if (!document) return {};
  const auto body = std::ranges::find(document->info, PartType::body, &CharacterElement::type);
  return body == document->info.end() ? std::string() : body->spine;
}

}  // namespace

void Enemy::addPicture(lib::Context& ctx, engine::Group& parent, engine::Size box) const {
  std::shared_ptr<engine::DisplayObject> picture;
  if (thumb)
    picture = parent.add<engine::Image>(thumb);
  else
    picture = spawnCharacter(ctx, parent, source);
  picture->name = role->name;
  lib::zoomObject(*picture, box, lib::Fit::clamp);
}

EnemyManager::EnemyManager(lib::Context& ctx, engine::Group& parent, const CharacterSource& own, size_t count) {
  spawn(ctx, parent, own);
  const std::string ownBody = bodyOf(own);
  for (const CharacterSource& sample : randomCourses(2 * count))
    if (rolesList_.size() < count && bodyOf(sample) != ownBody) spawn(ctx, parent, sample);
}

void EnemyManager::spawn(lib::Context& ctx, engine::Group& parent, const CharacterSource& source) {
  rolesList_.push_back({source, spawnCharacter(ctx, parent, source),
                        engine::run().textures->load(source.folder + "thumb.png", source.directory)});
  retire(*rolesList_.back().role);
}

std::vector<const Enemy*> EnemyManager::draw(size_t count) const {
  auto& random = engine::run().random;
  std::vector<const Enemy*> drawn;
  for (const Enemy& enemy : rolesList_) drawn.push_back(&enemy);
  std::shuffle(drawn.begin() + 1, drawn.end(), random);
  drawn.resize(std::min(count, drawn.size()));
  std::ranges::shuffle(drawn, random);
  for (const Enemy* enemy : drawn) recall(*enemy->role);
  return drawn;
}

}  // namespace app::hide_and_seek
