/*
 * Sorts the nodes of several levels into stacked groups and keeps one list of all their sprites
 * for lookups by name. `addLoader` takes the marks and the ground while the level's layer is still
 * full, then moves the children and lists the sprites. Entries of `allSprites_` are replaced but
 * not erased, because `positionsByName_` refers to them by index.
 */
#include "levels/loader_manager.hpp"

#include <algorithm>
#include <ranges>

#include "levels/nodes/sprite.hpp"
#include "lib/app.hpp"
#include "lib/math/geometry.hpp"

namespace levels {

using engine::Group;

LoaderManager::LoaderManager(Group& parent)
    : layer(parent.add<Group>()),
      behind(layer->add<Group>()),
      grounds(layer->add<Group>()),
      front(layer->add<Group>()),
      balloons(layer->add<Group>()),
      frontCover(layer->add<Group>()) {}

LoaderManager::~LoaderManager() {
  // Others may still hold a level, so giving up the references would not be enough to remove its
  // nodes.
  for (const auto& level : loaders_) level->removeSelf();
  layer->remove();
}

void LoaderManager::addLoader(const LevelRef& level, const std::string& groundName) {
  // This and the search for the ground look into the main layer, so both must come before it is
  // emptied.
  takeMarks(*level);
  level->grounds = level->batchWithUniqueName(groundName);
  const Objects children = level->layer->children();
  const int ground = level->grounds ? level->layer->indexOf(*level->grounds) : -1;
  // Taking out a group's lowest child shifts all others. Emptying the layer from the top keeps the merge linear.
  Group reversed;
  for (const auto& child : children | std::views::reverse) reversed.insert(child);
  const auto shareOf = [this](Group& group) { return shares_.emplace_back(group.add<Group>()); };
  const auto inBehind = shareOf(*behind), inGrounds = shareOf(*grounds), inFront = shareOf(*front),
             inBalloons = shareOf(*balloons);
  // With the children sky, "kuai", tree and "balloons", `ground` is 1: sky goes behind, tree to
  // the front. Without a ground it is -1, so all but "balloons" go to the front.
  for (int i = 0; i < std::ssize(children); ++i) {
    if (qmNode(*children[i]).qmUniqueName == "balloons")
      inBalloons->insert(children[i]);
    else if (i < ground)
      inBehind->insert(children[i]);
    else if (i == ground)
      inGrounds->insert(children[i]);
    else
      inFront->insert(children[i]);
  }
  inFront->insert(level->layer);
  for (const auto& sprite : level->allEngineSprites) {
    // The size before the insertion is the new sprite's index.
    positionsByName_[qmNode(*sprite).qmUniqueName].push_back(allSprites_.size());
    allSprites_.push_back(sprite);
  }
  loaders_.push_back(level);
}

void LoaderManager::takeMarks(const QuillmapLoader& level) {
  const auto take = [&](int tag, ObjectRef& mark) {
    const Objects tagged = level.spritesWithTag(tag);
    if (!tagged.empty()) mark = tagged.back();
    return !tagged.empty();
  };
  // The start mark is read before the test mark, so a level with both ends up with the test mark
  // in test mode.
  if (!hasTestTag) take(qmTag.start, carPosMark);
  take(qmTag.goal, endPosMark);
  if (lib::app().config.testMode && take(qmTag.test, carPosMark)) hasTestTag = true;
}

ObjectRef LoaderManager::spriteWithUniqueName(const std::string& name, const QuillmapLoader* level) const {
  Objects sprites;
  if (const auto found = positionsByName_.find(name); found != positionsByName_.end())
    for (const size_t position : found->second) sprites.push_back(allSprites_[position]);
  if (level)
    for (const auto& later : level->allSprites())
      if (qmNode(*later).qmUniqueName == name) sprites.push_back(later);
  // The index spans all levels, so namesakes from other levels must be dropped before the first or
  // last is picked.
  std::erase_if(sprites, [&](auto& sprite) { return sprite->removed() || levelOf(*sprite).get() != level; });
  if (sprites.empty()) return nullptr;
  return findsFirst ? sprites.front() : sprites.back();
}

void LoaderManager::replaceSprite(const engine::DisplayObject& sprite, const ObjectRef& successor) {
  // Replacing in place keeps the index valid, so the successor is found under the old sprite's
  // name.
  std::ranges::replace(allSprites_, &sprite, successor, &ObjectRef::get);
}

void LoaderManager::hideFarLevels() const {
  constexpr double near = 800;  // smoke and splashes, which have no box, reach less far
  const engine::Bounds surroundings = lib::grown(lib::app().screen.bounds(), near);
  // Each share is judged by its own bounds, so a level's ground can show while its front is
  // hidden.
  for (const auto& share : shares_) share->setVisible(lib::checkBoxIntersection(share->contentBounds(), surroundings));
}

void LoaderManager::setPaused(bool paused) {
  for (const auto& level : loaders_) level->setPaused(paused);
  // An object that has replaced a sprite is in no level's lists.
  for (const auto& sprite : allSprites_) qmSprite(*sprite).setPaused(paused);
}

}  // namespace levels
