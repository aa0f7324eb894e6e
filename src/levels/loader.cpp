/*
 * Turns one level document into scene nodes and keeps track of them until they are removed. The
 * constructor only stores the document's entries; `createAllNodes` makes the layer tree from them,
 * and joints, paths, parallax nodes and the background then build on that tree. Some lookups walk
 * the tree under `layer`, so they see only what is in it now. Others use lists and maps that were
 * filled while building, which keep a node even after it has left the tree.
 */
#include "levels/loader.hpp"

#include <algorithm>
#include <ranges>

#include "engine/files/files.hpp"
#include "engine/run.hpp"
#include "levels/documents/pattern.hpp"
#include "levels/nodes/layer.hpp"
#include "levels/nodes/sprite.hpp"
#include "lib/app.hpp"

namespace levels {
namespace {

// The console gets the bare message; the file's name is added only to the exception, for whoever
// catches it.
[[noreturn]] void rejectLevel(const std::string& file, const std::string& message) {
  console(message);
  throw engine::Error("Cannot load level " + file + ": " + message);
}

QMDictionary readLevelDocument(const std::string& file, const QuillmapSettings& settings) {
  if (file.empty()) console("Invalid level file given!");
  const auto& files = *engine::run().files;
  // For "garden.pqms" in "assets/levels/garden" this tries "assets/levels/garden/garden.pqms" and
  // then "garden.pqms", both in the same resource directory.
  auto text = files.read(settings.levelsSubfolder + "/" + file, settings.resourceDir);
  if (!text) text = files.read(file, settings.resourceDir);
  if (!text) rejectLevel(file, "QUILLMAP ERROR: Level file not found.");
  auto root = QMDictionary::read(*text, file);
  // Both keys must hold exactly these values. One mismatch rejects the file before any entry is
  // used.
  if (root.stringForKey("Author") != "Idra Vossmer" || root.stringForKey("CreatedWith") != "Quillmap")
    rejectLevel(file, "This file was not created with Quillmap or file is damaged.");
  return root;
}

void complainOfMissingBoundaries(const std::string& method) {
  console("Quillmap ERROR: Please create physic boundaries inside Quillmap in order to call \"" + method +
          "\" method.");
}

/// Returns the sprite entries that stand directly in a layer's entry or in one of its batches.
std::vector<QMDictionary> spriteEntries(const QMDictionary& parent) {
  std::vector<QMDictionary> entries;
  for (const auto& child : parent.arrayForKey("Children").dictionaries()) {
    const std::string type = child.stringForKey("NodeType");
    if (type == "QMSprite") entries.push_back(child);
    // Batches within batches are flattened in document order. Nested layers are skipped, so their
    // sprites are missing from the result, and `createSpriteWithUniqueName` needs another way to
    // build those.
    if (type == "QMBatch") std::ranges::move(spriteEntries(child), std::back_inserter(entries));
  }
  return entries;
}

// A miss adds no entry, as `operator[]` would, so this works on const maps. It serves maps of raw
// and of shared pointers, since both can be made from `nullptr`.
template <class Map>
typename Map::mapped_type valueOrNull(const Map& map, const std::string& key) {
  const auto found = map.find(key);
  return found == map.end() ? nullptr : found->second;
}

}  // namespace

// `layer` starts as an empty group, so that methods which dereference it don't meet a null pointer
// before `createAllNodes` has run.
QuillmapLoader::QuillmapLoader(std::string levelFile, QuillmapSettings where)
    : levelName(std::move(levelFile)), settings(std::move(where)), layer(std::make_shared<engine::Group>()) {
  const QMDictionary root = readLevelDocument(levelName, settings);
  const auto scene = root.dictForKey("ScenePreference").value_or(QMDictionary());
  gameWorld_ = scene.rectForKey("GameWorld");
  backgroundColor_ = scene.colorForKey("BackgroundColor");
  // This stays empty when the document has no such entry, and `hasPhysicBoundaries` then answers
  // false.
  boundaries_ = root.dictForKey("WBInfo");
  nodes_ = root.arrayForKey("NODES_INFO").dictionaries("just read a nil value from qmNodes");
  jointEntries_ = root.arrayForKey("JOINTS_INFO").dictionaries("ERROR: joint info dictionary is nil");
  parallaxEntries_ = root.arrayForKey("PARALLAX_INFO").dictionaries("ERROR: Invalid QMParallaxNode initialization!");
  gravity_ = root.pointForKey("Gravity");
}

QuillmapLoader::~QuillmapLoader() { removeSelf(); }

// Joints go first, while the sprites that they connect still stand. A second call finds empty
// lists, which matters because the destructor calls this again after an explicit removal.
void QuillmapLoader::removeSelf() {
  removeAllJoints();
  collisions.clear();
  loadedParallaxes_.clear();
  removeBackgroundColor();
  for (const auto& built : std::exchange(layers_, {})) built->remove();
  allEngineSprites.clear();
  allBezierNodes.clear();
  paths_.clear();
  grounds = nullptr;
}

// Building.

void QuillmapLoader::instantiateObjects() {
  const auto reached = [this](double progress) {
    engine::run().events.dispatch(LevelLoadingProgress{*this, progress});
  };
  reached(0);
  createGravity();
  reached(0.05);
  // This must precede the steps below, since they insert into `layer` or search it.
  createAllNodes();
  reached(0.6);
  createBackgroundColor();
  reached(0.65);
  createAllJoints();
  reached(0.7);
  createParallaxes();
  reached(0.8);
  startAllPaths();
  reached(0.9);
  // The test comes first because `createPhysicBoundaries` would otherwise complain on the console
  // about a level that simply has none.
  if (hasPhysicBoundaries()) createPhysicBoundaries();
  reached(1);
}

// Each top layer replaces `layer`, so the last one becomes the main layer. With two of them,
// `paths_` gets the curves of both, but `allEngineSprites` gets only the sprites of the second.
void QuillmapLoader::createAllNodes() {
  for (const auto& entry : nodes_) {
    if (entry.stringForKey("NodeType") != "QMLayer") continue;
    layer = layerWithDictionary(entry, settings);
    layers_.push_back(layer);
    claim(*layer);
    for (const auto& node : allNodes(*layer)) {
      claim(*node);
      // `emplace` leaves an existing entry alone, so the first curve of a name wins; an assignment
      // would let the last one win.
      if (qmNode(*node).qmNodeType == NodeType::bezier) paths_.emplace(qmNode(*node).qmUniqueName, node);
    }
  }
  if (layers_.empty())
    rejectLevel(
        levelName,
        "Quillmap Error: Main Layer has not been created yet. Call this method after you have loaded the level");
  allEngineSprites = allSprites();
  allBezierNodes = childNodes(*layer, NodeType::bezier);
  auto& levels = QMSettings::sharedInstance().levels;
  // The shared list holds weak references. Dropping the dead ones here keeps it from growing with
  // each level that is loaded.
  std::erase_if(levels, [](auto& level) { return level.expired(); });
  levels.push_back(weak_from_this());
}

// The node's reference is weak, because the level owns its layer and a strong one would close a
// cycle. `weak_from_this` gives an empty reference while no `shared_ptr` owns the loader, so nodes
// can't be claimed in the constructor.
void QuillmapLoader::claim(engine::DisplayObject& object) {
  QMNode& node = qmNode(object);
  node.loaderID = weak_from_this();
  node.levelName = levelName;
}

// Null passes through, so callers can hand over a builder's result unchecked.
ObjectRef QuillmapLoader::addToMainLayer(ObjectRef object) {
  if (!object) return nullptr;
  claim(*object);
  layer->insert(object);
  return object;
}

void QuillmapLoader::translateSprite(engine::Point offset) {
  for (const auto& sprite : allEngineSprites) sprite->translate(offset.x, offset.y);
}

// The order matters: the sprites must stand at their final places before they get bodies, and a
// joint holds nothing without the bodies of its sprites.
void QuillmapLoader::addPhysics(engine::Point offset) {
  translateSprite(offset);
  for (const auto& sprite : allEngineSprites) qmSprite(*sprite).createPhysicObjectForSprite();
  createAllJoints();
}

void QuillmapLoader::createAllJoints() {
  if (jointEntries_.empty()) return;
  std::map<std::string, engine::DisplayObject*> sprites;
  // Of several sprites with one name, the first takes the joints. The pointers are borrowed from
  // the tree and used only within this call.
  for (const auto& sprite : allSprites()) sprites.emplace(qmNode(*sprite).qmUniqueName, sprite.get());
  for (const auto& entry : jointEntries_) {
    const auto joint = QMJoint::jointWithDictionary(entry, valueOrNull(sprites, entry.stringForKey("ObjectA")),
                                                    valueOrNull(sprites, entry.stringForKey("ObjectB")));
    // Here, unlike with the sprites above, a later entry replaces an earlier one of the same name.
    loadedJoints_[joint->qmUniqueName] = joint;
  }
}

void QuillmapLoader::createParallaxes() {
  for (const auto& entry : parallaxEntries_) {
    const auto parallax = std::make_shared<QMParallaxNode>(entry, *layer);
    loadedParallaxes_[parallax->qmUniqueName] = parallax;
  }
}

void QuillmapLoader::startAllPaths() {
  for (const auto& object : allSprites()) {
    QMSprite& sprite = qmSprite(*object);
    if (!sprite.qmPathUniqueName) continue;
    sprite.prepareMovementOnPathWithUniqueName(*sprite.qmPathUniqueName);
    // Sprites with `relativeMove` keep their place. The others go to the curve's first point even
    // if they don't start at launch. The path node is tested because it can be null even after the
    // preparation.
    if (sprite.qmPathNode && !sprite.pathDefaults.relativeMove) sprite.qmPathNode->placeOnFirstPoint();
    if (sprite.pathDefaults.startAtLaunch) sprite.startPathMovement();
  }
}

void QuillmapLoader::createGravity() {
  // The vertical axis is flipped: a document's (0, -10) becomes (0, 10) in the physics world. A
  // zero gravity leaves the world's present setting untouched.
  if (!isGravityZero()) engine::run().physics->setGravity({gravity_.x, -gravity_.y});
}

void QuillmapLoader::createBackgroundColor() {
  // Without this, a second call would stack another rectangle and lose track of the first.
  removeBackgroundColor();
  const auto [origin, size] = gameWorld_;
  // The rectangle is placed by its centre: an origin of (0, 0) and a size of 480 by 320 give (240,
  // 160).
  const auto rectangle =
      layer->add<engine::Rectangle>(origin.x + size.width / 2, origin.y + size.height / 2, size.width, size.height);
  rectangle->setColor(backgroundColor_);
  rectangle->toBack();
  background_ = rectangle;
}

void QuillmapLoader::removeBackgroundColor() {
  if (background_) std::exchange(background_, nullptr)->remove();
}

// A rectangle without area counts as no boundaries, so 480 by 0 gives false, just like a missing
// entry.
bool QuillmapLoader::hasPhysicBoundaries() const {
  const engine::Size size = boundaries_ ? boundaries_->rectForKey("WBRect").size : engine::Size();
  return size.width != 0 && size.height != 0;
}

std::optional<Rect> QuillmapLoader::getPhysicBoundariesRect() const {
  if (hasPhysicBoundaries()) return boundaries_->rectForKey("WBRect");
  complainOfMissingBoundaries("getPhysicBoundariesRect");
  return std::nullopt;
}

void QuillmapLoader::createPhysicBoundaries() {
  auto& physics = *engine::run().physics;
  // A stopped world ends the call silently, even if the document has no boundaries either.
  if (!physics.running()) return;
  if (!hasPhysicBoundaries()) return complainOfMissingBoundaries("createPhysicBoundaries");
  // The four walls share one material but have a tag each. Their groups stand in the main layer,
  // so they are removed along with it.
  const auto addWall = [&](const std::string& side, const char* tagKey, engine::Point from, engine::Point to) {
    const auto wall = addToMainLayer(std::make_shared<engine::Group>());
    makeNode(*wall, NodeType::boundaryLine, "QM_PHYSIC_BOUNDARIES_" + side).qmTag = boundaries_->intForKey(tagKey);
    engine::BodyElement line = readMaterial(*boundaries_);
    line.shape = {from, to};
    physics.addBody(*wall, engine::BodyKind::fixed, {line});
  };
  const Rect box = boundaries_->rectForKey("WBRect");
  // With a corner at (0, 0) and a size of 480 by 320, RIGHT runs from (480, 0) to (480, 320) and
  // BOTTOM from (0, 320) to (480, 320).
  const engine::Point corner = box.origin, across{box.size.width, 0}, down{0, box.size.height};
  addWall("TOP", "TagTop", corner, corner + across);
  addWall("LEFT", "TagLeft", corner, corner + down);
  addWall("RIGHT", "TagRight", corner + across, corner + across + down);
  addWall("BOTTOM", "TagBottom", corner + down, corner + down + across);
}

// Lookups.

ObjectRef QuillmapLoader::layerWithUniqueName(const std::string& name) const {
  // The main layer is compared separately, because the search covers only what lies inside it.
  return qmNode(*layer).qmUniqueName == name ? layer : nodeWithUniqueName(*layer, NodeType::layer, name);
}

ObjectRef QuillmapLoader::batchWithUniqueName(const std::string& name) const {
  return nodeWithUniqueName(*layer, NodeType::batch, name);
}

ObjectRef QuillmapLoader::spriteWithUniqueName(const std::string& name) const {
  return nodeWithUniqueName(*layer, NodeType::sprite, name);
}

ObjectRef QuillmapLoader::bezierWithUniqueName(const std::string& name) const {
  return nodeWithUniqueName(*layer, NodeType::bezier, name);
}

Objects QuillmapLoader::allLayers() const {
  Objects layers = childNodes(*layer, NodeType::layer);
  layers.push_back(layer);
  return layers;
}

Objects QuillmapLoader::allSprites() const { return allNodes(*layer, NodeType::sprite); }
Objects QuillmapLoader::spritesWithTag(int tag) const { return nodesWithTag(*layer, NodeType::sprite, tag); }

Objects QuillmapLoader::getBatchesByName(const std::string& name) const {
  Objects batches = allNodes(*layer, NodeType::batch);
  std::erase_if(batches, [&](auto& batch) { return qmNode(*batch).qmUniqueName != name; });
  return batches;
}

// Removed sprites stay in the list and are skipped. Once the last sprite of a name is removed, an
// earlier one with that name is found instead.
ObjectRef QuillmapLoader::getSpriteByUniqueName(const std::string& name) const {
  for (const auto& sprite : allEngineSprites | std::views::reverse)
    if (!sprite->removed() && qmNode(*sprite).qmUniqueName == name) return sprite;
  return nullptr;
}

// Only one curve is kept for each name. After its removal the answer is null, even if the document
// had another of that name.
ObjectRef QuillmapLoader::pathWithUniqueName(const std::string& name) const {
  const auto path = valueOrNull(paths_, name);
  return path && !path->removed() ? path : nullptr;
}

QMJointRef QuillmapLoader::jointWithUniqueName(const std::string& name) const {
  const auto joint = valueOrNull(loadedJoints_, name);
  return joint && !joint->removed() ? joint : nullptr;
}

// The joints come sorted by name, not in document order, and the two searches below keep that
// order.
std::vector<QMJointRef> QuillmapLoader::allJoints() const {
  std::vector<QMJointRef> joints;
  for (const auto& joint : loadedJoints_ | std::views::values)
    if (!joint->removed()) joints.push_back(joint);
  return joints;
}

std::vector<QMJointRef> QuillmapLoader::jointsWithTag(int tag) const {
  auto joints = allJoints();
  std::erase_if(joints, [&](auto& joint) { return joint->qmTag != tag; });
  return joints;
}

std::vector<QMJointRef> QuillmapLoader::jointsWithPattern(const std::string& pattern) const {
  auto joints = allJoints();
  std::erase_if(joints, [&](auto& joint) { return !containsMatch(joint->qmUniqueName, pattern); });
  return joints;
}

// The entry stays in `loadedJoints_`; the lookups hide it by asking `removed`. A second call with
// the same name therefore does nothing.
void QuillmapLoader::removeJoint(const std::string& name) {
  const auto joint = jointWithUniqueName(name);
  if (!joint) return;
  lib::app().log.debug("Removed " + name);
  joint->removeSelf();
}

void QuillmapLoader::removeAllJoints() {
  // The member is emptied before the loop starts, so nothing that happens during a removal can
  // disturb the iteration. Joints removed earlier are still among these and get a second
  // `removeSelf`, which must do no harm.
  for (const auto& [name, joint] : std::exchange(loadedJoints_, {})) joint->removeSelf();
}

std::shared_ptr<QMParallaxNode> QuillmapLoader::parallaxWithUniqueName(const std::string& name) const {
  return valueOrNull(loadedParallaxes_, name);
}

std::vector<std::shared_ptr<QMParallaxNode>> QuillmapLoader::allParallaxes() const {
  const auto parallaxes = loadedParallaxes_ | std::views::values;
  return {parallaxes.begin(), parallaxes.end()};
}

void QuillmapLoader::setPaused(bool paused) {
  // Both lists are needed: merging takes sprites out of the main layer, and those made later are only there.
  for (const auto& sprites : {allEngineSprites, allSprites()})
    for (const auto& sprite : sprites) qmSprite(*sprite).setPaused(paused);
  for (const auto& [name, parallax] : loadedParallaxes_) {
    // Only parallax nodes that were running are noted, so one that the host had already paused
    // stays paused on resume. Pausing twice notes nothing new, and a single resume is enough.
    // `erase` tests and forgets the name in one step.
    if (paused && !parallax->isPaused()) {
      pausedParallaxes_.insert(name);
      parallax->setPaused(true);
    } else if (!paused && pausedParallaxes_.erase(name)) {
      parallax->setPaused(false);
    }
  }
}

// Sprites that are made later.

ObjectRef QuillmapLoader::createSpriteFromTBDocument(const std::string& spriteName, const std::string& sheetName,
                                                     const std::string& documentName, const QuillmapSettings& where) {
  const auto& document = TBDocumentLoader::sceneNodeForTBDocument(documentName, where);
  // This method is static and has no level to claim the sprite for, so the result carries no mark
  // of one from here.
  const auto entry = document.dictionaryForSpriteNamed(spriteName, sheetName);
  return entry ? QMSprite::spriteWithDictionary(entry->with("TBSceneName", documentName), where) : nullptr;
}

ObjectRef QuillmapLoader::createAnimatedSpriteFromTBDocument(const std::string& spriteName,
                                                             const std::string& sheetName,
                                                             const std::string& documentName,
                                                             const std::string& mainAnimName,
                                                             const std::vector<std::string>& otherAnimations) {
  const auto& document = TBDocumentLoader::sceneNodeForTBDocument(documentName, settings);
  std::vector<QMDictionary> others;
  // Unknown names among the other animations are left out without a message, whereas an unknown
  // main animation makes the whole call return null.
  for (const auto& name : otherAnimations)
    if (const auto other = document.dictionaryForAnimationNamed(name))
      others.push_back(other->with("TBScene", documentName));
  const auto entry = document.dictionaryForSpriteNamed(spriteName, sheetName);
  const auto main = document.dictionaryForAnimationNamed(mainAnimName);
  if (!entry || !main) return nullptr;
  // The entries nest: the main animation carries the list of the others, and the sprite's entry
  // carries the main animation.
  const auto info =
      entry->with("AnimationsProperties", main->with("OtherAnimations", others)).with("TBSceneName", documentName);
  const auto sprite = addToMainLayer(QMSprite::spriteWithDictionary(info, settings));
  if (sprite) qmSprite(*sprite).prepareAnimationNamed(mainAnimName);
  return sprite;
}

// The document's entries come first, and one that fails to build doesn't end the search.
ObjectRef QuillmapLoader::createSpriteWithUniqueName(const std::string& name) {
  for (const auto& root : nodes_) {
    for (const auto& entry : spriteEntries(root)) {
      // An entry without a name must not match, whatever name was asked for.
      if (!entry.has("UniqueName") || entry.stringForKey("UniqueName") != name) continue;
      if (auto sprite = addToMainLayer(QMSprite::spriteWithDictionary(entry, settings))) return sprite;
    }
  }
  // The fallback needs a sprite of that name that still stands in the main layer's tree, since it
  // copies the sheet names from it.
  const auto built = spriteWithUniqueName(name);
  if (!built) return nullptr;
  const QMSprite& model = qmSprite(*built);
  return createSpriteFromTBDocument(model.tbSpriteName, model.tbSheetName, model.tbSceneName, settings);
}

}  // namespace levels
