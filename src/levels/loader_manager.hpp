#pragma once
// Merges loaded levels into one scene. A level's nodes are sorted around its ground, a batch whose name the host tells,
// so that the scenery of one piece never covers the ground of the next. A level without that batch goes to the front as
// a whole. What a level brings into each group stays together, so that a long road costs no more than its visible part.

#include <unordered_map>

#include "levels/loader.hpp"

namespace levels {

class LoaderManager {
 public:
  /// Makes the manager's groups on top of `parent`.
  explicit LoaderManager(engine::Group& parent);
  LoaderManager(const LoaderManager&) = delete;
  /// Removes all merged levels, their joints first.
  ~LoaderManager();

  /// Holds the other five groups, which are listed from the back to the front. `balloons` takes the layers of that
  /// name, and `frontCover` is left to the host.
  const std::shared_ptr<engine::Group> layer, behind, grounds, front, balloons, frontCover;

  /// The tags that mark sprites. A test mark takes the start mark's place while the app is in test mode.
  struct Tags {
    int start = 1, goal = 2, ground = 3, test = 6;
  } qmTag;
  /// The last sprites with those tags in all merged levels, or null. Once there is a test mark, start marks of further
  /// levels don't replace it.
  ObjectRef carPosMark, endPosMark;
  bool hasTestTag = false;
  /// Of several sprites of one name, the lookup finds the last, or with this the first.
  bool findsFirst = false;

  /// Takes the level's marks and moves its nodes into new groups on top of the five. Its main layer stays, empty, in
  /// front of them.
  void addLoader(const LevelRef&, const std::string& groundName = "kuai");
  const std::vector<LevelRef>& loaders() const { return loaders_; }
  /// Returns the sprites of all levels in the order of merging, including those that have been removed since.
  const Objects& allSprites() const { return allSprites_; }
  /// Returns the sprite of that name in the given level, or null. It also finds those that were made after merging.
  ObjectRef spriteWithUniqueName(const std::string& name, const QuillmapLoader* level) const;
  /// Lists another object in a sprite's place. Call `QMSprite::handOver` first.
  void replaceSprite(const engine::DisplayObject& sprite, const ObjectRef& successor);

  /// Hides the levels that are far from the window, and shows the others. To be called in every frame.
  void hideFarLevels() const;
  /// Freezes or resumes the paths, animations and parallax nodes of all levels.
  void setPaused(bool);

 private:
  void takeMarks(const QuillmapLoader&);

  std::vector<LevelRef> loaders_;
  std::vector<std::shared_ptr<engine::Group>> shares_;  // what each level has brought into each group
  Objects allSprites_;
  std::unordered_map<std::string, std::vector<size_t>> positionsByName_;  // in `allSprites_`
};

}  // namespace levels
