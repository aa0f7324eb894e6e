#pragma once
// A loaded level: one level document and the nodes that were built from it. Most hosts get one from `Level::loadLevel`
// and hand it to a `LoaderManager`; `LevelScene` does all of that.
//
// A level owns its main layer, its joints and its parallax nodes, and removes them when it is destroyed.

#include <map>
#include <set>

#include "levels/documents/settings.hpp"
#include "levels/nodes/joint.hpp"
#include "levels/nodes/parallax_node.hpp"
#include "levels/tag_collisions.hpp"
#include "levels/triggers/value.hpp"

namespace levels {

/// The run's listeners get this event after each step of `instantiateObjects`.
struct LevelLoadingProgress {
  QuillmapLoader& object;
  double progress;  // from 0 to 1
};

class QuillmapLoader : public std::enable_shared_from_this<QuillmapLoader> {
 public:
  /// Reads a document and builds nothing yet. The file is sought in the levels folder and then under its bare name.
  /// Throws, naming the file, when it is missing or is no level document. Make the loader with `std::make_shared`.
  explicit QuillmapLoader(std::string levelFile, QuillmapSettings = {});
  QuillmapLoader(const QuillmapLoader&) = delete;
  ~QuillmapLoader();
  /// Removes all that the level owns at once, even if somebody still holds the level.
  void removeSelf();

  const std::string levelName;  // the file's name with its extension
  const QuillmapSettings settings;

  /// The main layer, which is in no group at first. Merging empties it and puts it into the scene, where it then holds
  /// the sprites that are made later.
  std::shared_ptr<engine::Group> layer;
  /// All sprites as they were built, and the curves that stood directly in the main layer. Merging leaves these alone.
  Objects allEngineSprites, allBezierNodes;
  /// The batch that holds the ground, which merging sets. It may be null.
  ObjectRef grounds;
  /// What an action of this level has told about the mini-game that it holds: "script" and more.
  Properties extension;
  /// The placeholder for which this level was inserted as a mini-game.
  std::weak_ptr<engine::DisplayObject> miniGameID;
  TagCollisions collisions;

  // Building.
  /// Builds everything that the document describes but the sprites' bodies: sets the gravity, and makes nodes,
  /// background, joints, parallax nodes, paths and boundaries.
  void instantiateObjects();
  /// Builds the main layer with everything in it. Throws, naming the file, when the document has no layer.
  void createAllNodes();
  /// Moves all sprites by an offset. Curves stay where they are.
  void translateSprite(engine::Point offset);
  /// Moves all sprites, gives them their bodies and makes the joints. The physics world must run, and the level must
  /// not be merged yet.
  void addPhysics(engine::Point offset = {});
  /// Joins the sprites as the document says. A joint between sprites without bodies is listed but holds nothing.
  void createAllJoints();
  void createParallaxes();
  /// Puts every sprite that names a path on it, and starts those that the document wants started.
  void startAllPaths();
  /// Gives the physics world the document's gravity, unless that is zero.
  void createGravity();
  bool isGravityZero() const { return gravity_ == engine::Point{}; }
  /// Puts a rectangle of the document's background colour behind everything in the main layer.
  void createBackgroundColor();
  void removeBackgroundColor();
  Rect getGameWorldRect() const { return gameWorld_; }
  bool hasPhysicBoundaries() const;
  /// Returns nothing, after a console line, when the document has no boundaries.
  std::optional<Rect> getPhysicBoundariesRect() const;
  /// Makes four static walls around the boundaries' rectangle.
  void createPhysicBoundaries();

  // These look into the main layer, so they find nothing after merging. A single result is the first match, or null.
  // For further searches see layer.hpp.
  ObjectRef layerWithUniqueName(const std::string& name) const;
  ObjectRef batchWithUniqueName(const std::string& name) const;
  ObjectRef spriteWithUniqueName(const std::string& name) const;
  ObjectRef bezierWithUniqueName(const std::string& name) const;
  /// Returns the main layer's child layers and then the main layer itself.
  Objects allLayers() const;
  Objects allSprites() const;
  /// Returns the sprites of the main layer and its batches that have the tag. Nested layers are not searched.
  Objects spritesWithTag(int tag) const;
  /// Returns all batches of that name, depth first.
  Objects getBatchesByName(const std::string& name) const;

  // These also work after merging.
  /// Returns the last sprite of that name, or null.
  ObjectRef getSpriteByUniqueName(const std::string& name) const;
  /// Returns the first curve of that name, or null.
  ObjectRef pathWithUniqueName(const std::string& name) const;
  /// Returns the last joint of that name, or null. Earlier joints of the same name are in none of these lists.
  QMJointRef jointWithUniqueName(const std::string& name) const;
  std::vector<QMJointRef> allJoints() const;
  std::vector<QMJointRef> jointsWithTag(int tag) const;
  /// Returns the joints whose names contain a match; pattern.hpp tells the syntax.
  std::vector<QMJointRef> jointsWithPattern(const std::string& pattern) const;
  void removeJoint(const std::string& name);
  void removeAllJoints();
  std::shared_ptr<QMParallaxNode> parallaxWithUniqueName(const std::string& name) const;
  std::vector<std::shared_ptr<QMParallaxNode>> allParallaxes() const;
  /// Freezes paths, animations and parallax nodes. Resuming starts only what the pause has stopped.
  void setPaused(bool);

  // Sprites that are made later. Each of these returns null when it finds nothing to build from.
  /// Builds a sprite straight from a sprite-sheet document and puts it into no group.
  static ObjectRef createSpriteFromTBDocument(const std::string& spriteName, const std::string& sheetName,
                                              const std::string& documentName, const QuillmapSettings&);
  /// Builds a sprite from a sprite-sheet document, with animations of that document, and adds it to the main layer.
  ObjectRef createAnimatedSpriteFromTBDocument(const std::string& spriteName, const std::string& sheetName,
                                               const std::string& documentName, const std::string& mainAnimName,
                                               const std::vector<std::string>& otherAnimations = {});
  /// Builds a sprite of the level's document again and adds it to the main layer. A sprite of a nested layer is built
  /// from its sheet instead, and is put into no group.
  ObjectRef createSpriteWithUniqueName(const std::string& name);

 private:
  /// Marks a node as this level's.
  void claim(engine::DisplayObject&);
  ObjectRef addToMainLayer(ObjectRef);

  std::vector<QMDictionary> nodes_, jointEntries_, parallaxEntries_;
  std::optional<QMDictionary> boundaries_;
  Rect gameWorld_;
  engine::Color backgroundColor_;
  engine::Point gravity_;

  Objects layers_;  // the document's top layers; it should have only one, and the last is the main layer
  ObjectRef background_;
  std::map<std::string, ObjectRef> paths_;
  std::map<std::string, QMJointRef> loadedJoints_;
  std::map<std::string, std::shared_ptr<QMParallaxNode>> loadedParallaxes_;
  std::set<std::string> pausedParallaxes_;
};
using LevelRef = std::shared_ptr<QuillmapLoader>;

}  // namespace levels
