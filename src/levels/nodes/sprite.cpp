#include "levels/nodes/sprite.hpp"

#include <algorithm>

#include "engine/run.hpp"
#include "levels/loader.hpp"
#include "levels/nodes/bezier.hpp"

namespace levels {
namespace {

using AnimationRef = std::shared_ptr<QMAnimationNode>;

/// The animations of a sprite, the main one first, and the sequences that show them.
struct SpriteAnimations {
  std::vector<AnimationRef> nodes;
  std::vector<engine::Sprite::Sequence> sequences;

  /// Adds the animation that `use` names, with the settings that `use` gives it, and returns whether it was found.
  /// Documents spell each of these keys in two ways.
  bool add(const QMDictionary& use, const std::string& documentName, const QuillmapSettings& settings) {
    const auto key = [&](const char* first, const char* second) { return use.has(first) ? first : second; };
    if (!use.has("AnimName") && !use.has("UniqueName")) return false;
    auto& document = TBDocumentLoader::sceneNodeForTBDocument(documentName, settings);
    const auto info = document.dictionaryForAnimationNamed(use.stringForKey(key("AnimName", "UniqueName")));
    if (!info) {
      console("ERROR: Animation info is nil. Probably animation could not be found.");
      console(
          "ERROR: Probably Tilebinder document where this animation was created is in older format. Open it with "
          "latest version of Tilebinder and re-save it.");
      return false;
    }
    const auto node = std::make_shared<QMAnimationNode>(*info);
    node->qmRepetitions = use.intForKey(key("AnimRepetitions", "Repetitions"));
    node->qmLoop = use.boolForKey(key("AnimLoop", "Loop"));
    node->qmRestoreOriginalFrame = use.boolForKey(key("AnimRestoreOriginalFrame", "RestoreOriginalFrame"));
    node->qmDelayPerUnit = use.floatForKey(key("AnimSpeed", "DelayPerUnit"));
    node->qmAnimAtStart = use.boolForKey(key("AnimAtStart", "StartAtLaunch"));

    SheetOptions* options = document.sheetOptionsForImageNamed(node->qmSheetName);
    const auto sheet = options ? options->imageSheet(node->qmSheetImage, settings) : nullptr;
    if (!sheet) return false;
    nodes.push_back(node);
    sequences.push_back({.name = node->qmUniqueName, .frames = node->frameTable(*options), .sheet = sheet});
    return true;
  }
};

SpriteAnimations readAnimations(const QMDictionary& info, const QuillmapSettings& settings) {
  SpriteAnimations animations;
  const auto main = info.dictForKey("AnimationsProperties");
  if (!main || !animations.add(*main, info.stringForKey("TBSceneName"), settings)) return animations;
  if (main->has("OtherAnimations"))
    for (const auto& other : main->arrayForKey("OtherAnimations").dictionaries())
      if (other.has("TBScene")) animations.add(other, other.stringForKey("TBScene"), settings);
  return animations;
}

std::shared_ptr<engine::Shape> makeAnimatedSprite(const SpriteAnimations& animations) {
  const auto sprite = std::make_shared<engine::Sprite>(animations.sequences.front().sheet, animations.sequences);
  for (const auto& node : animations.nodes) node->engineSprite = sprite;
  return sprite;
}

std::shared_ptr<engine::Shape> makeStillSprite(const QMDictionary& info, const QuillmapSettings& settings) {
  const auto documentName = info.stringForKey("TBSceneName"), sheetName = info.stringForKey("TBSheetName");
  const auto spriteName = info.stringForKey("TBSpriteName");
  auto& document = TBDocumentLoader::sceneNodeForTBDocument(documentName, settings);
  SheetOptions* options = document.sheetOptionsForImageNamed(sheetName);
  if (!options) return nullptr;
  const int number = std::max(options->frameNumber(spriteName), settings.dynamicLoad ? 1 : 0);
  if (number == 0) {
    console("Info for sprite named " + spriteName + " could not be found in sheet named " + sheetName);
    return nullptr;
  }
  if (!settings.dynamicLoad && TBDocumentLoader::isCaptured(documentName, settings)) {
    const auto& frame = options->frames()[number - 1];
    return std::make_shared<engine::Rectangle>(0, 0, frame.width, frame.height);
  }
  const auto sheet = options->imageSheet(info.stringForKey("SheetImage"), settings);
  return sheet ? std::make_shared<engine::Sprite>(sheet, number) : nullptr;
}

void applyTextureProperties(engine::Shape& shape, const QMDictionary& texture) {
  const engine::Size scale = texture.sizeForKey("Scale");
  shape.setScale(texture.boolForKey("FlipX") ? -scale.width : scale.width,
                 texture.boolForKey("FlipY") ? -scale.height : scale.height);
  shape.setRotation(texture.floatForKey("Angle"));
  shape.setAlpha(texture.floatForKey("Opacity"));
  shape.setVisible(texture.boolForKey("IsDrawable"));
  shape.setPosition(texture.pointForKey("Position"));
  shape.setColor(texture.colorForKey("Color"));
}

PathDefaults readPathDefaults(const QMDictionary& path) {
  const int orientation = path.intForKey("PathOrientation");
  PathDefaults defaults;
  defaults.duration = path.floatForKey("PathSpeed") * 1000;
  defaults.isCyclic = path.boolForKey("PathIsCyclic");
  defaults.restartOtherEnd = path.boolForKey("PathOtherEnd");
  defaults.flipX = path.boolForKey("PathFlipX");
  defaults.flipY = path.boolForKey("PathFlipY");
  if (orientation != 0) defaults.axisOrientation = orientation == 1 ? PathOrientation::x : PathOrientation::y;
  defaults.startAtEndPoint = path.intForKey("PathStartPoint") == 1;
  defaults.relativeMove = path.boolForKey("PathMoveDelta");
  defaults.startAtLaunch = path.boolForKey("PathStartAtLaunch");
  return defaults;
}

std::string nameOfSprite(const QMDictionary& info) {
  if (info.has("UniqueName")) return info.stringForKey("UniqueName");
  return "UntitledSprite_" + std::to_string(QMSettings::sharedInstance().untitledSprites++);
}

ObjectRef findCurve(const std::string& name, const LevelRef& ownLevel) {
  const auto curveOf = [&](const LevelRef& level) { return level ? level->pathWithUniqueName(name) : nullptr; };
  if (auto curve = curveOf(ownLevel)) return curve;
  for (const auto& level : QMSettings::sharedInstance().levels)
    if (auto curve = curveOf(level.lock())) return curve;
  return nullptr;
}

}  // namespace

QMSprite& qmSprite(engine::DisplayObject& object) {
  auto& sprite = object.data<QMSprite>();
  if (sprite.object_) return sprite;
  sprite.object_ = &object;
  object.addRemovalHook([&sprite] {
    sprite.pauseAnimation();
    sprite.qmActiveAnimNode = nullptr;
    sprite.animations_.clear();
    sprite.stopPathMovement();
    sprite.removeAllAttachedJoints();
  });
  return sprite;
}

ObjectRef QMSprite::spriteWithDictionary(const QMDictionary& info, const QuillmapSettings& settings) {
  const auto texture = info.dictForKey("TextureProperties");
  if (!texture) {
    console("QUILLMAP ERROR: A sprite has no TextureProperties.");
    return nullptr;
  }
  auto animations = readAnimations(info, settings);
  const auto shape = animations.nodes.empty() ? makeStillSprite(info, settings) : makeAnimatedSprite(animations);
  if (!shape) return nullptr;
  applyTextureProperties(*shape, *texture);
  QMNode& node = makeNode(*shape, NodeType::sprite, nameOfSprite(info), info);
  node.qmZOrder = texture->intForKey("ZOrder");
  node.qmTag = texture->intForKey("Tag");

  const auto optionalText = [&](const char* key) { return info.has(key) ? info.stringForKey(key) : ""; };
  QMSprite& sprite = qmSprite(*shape);
  sprite.spriteInfo = info;
  sprite.settings = settings;
  sprite.tbSceneName = optionalText("TBSceneName");
  sprite.tbSheetName = optionalText("TBSheetName");
  sprite.tbSpriteName = optionalText("TBSpriteName");
  sprite.qmScale = {shape->xScale(), shape->yScale()};
  if (const auto path = info.dictForKey("PathProperties"); path && !path->isEmpty()) {
    sprite.qmPathUniqueName = path->stringForKey("PathName");
    sprite.pathDefaults = readPathDefaults(*path);
  }
  sprite.animations_ = std::move(animations.nodes);
  if (!sprite.animations_.empty()) {
    sprite.qmActiveAnimNode = sprite.animations_.front();
    if (sprite.qmActiveAnimNode->qmAnimAtStart) sprite.playAnimation();
  }
  return shape;
}

void QMSprite::handOver(engine::DisplayObject& sprite, engine::DisplayObject& successor) {
  qmNode(successor) = qmNode(sprite);
  QMSprite &from = qmSprite(sprite), &to = qmSprite(successor);
  const auto path = std::exchange(from.qmPathNode, nullptr);
  to = from;
  to.object_ = &successor;
  to.physicalInfo_.reset();
  to.qmFixtures.clear();
  to.joints_.clear();
  to.animations_.clear();
  to.qmActiveAnimNode = nullptr;
  to.qmPathNode = path;
  if (path) path->engineSprite = successor.weak();
}

// The body.

void QMSprite::createPhysicObjectForSprite() {
  if (!engine::run().physics->running()) return;
  physicalInfo_ = spriteInfo.dictForKey("PhysicProperties");
  if (physicalInfo_ && physicalInfo_->boolForKey("HandledByTB")) {
    const auto& document = TBDocumentLoader::sceneNodeForTBDocument(tbSceneName, settings);
    if (const auto entry = document.dictionaryForSpriteNamed(tbSpriteName, tbSheetName))
      physicalInfo_ = entry->dictForKey("PhysicProperties");
  }
  buildBody();
}

void QMSprite::rescale(double x, double y) {
  object_->setScale(x, y);
  buildBody();
}

void QMSprite::buildBody() {
  if (!physicalInfo_) return;
  const QMDictionary& info = *physicalInfo_;
  auto& physics = *engine::run().physics;
  if (!qmFixtures.empty()) physics.removeBody(*object_);
  qmFixtures.clear();
  const auto kind = readBodyKind(info);
  if (!kind) return;

  std::vector<engine::BodyElement> elements;
  for (const auto& entry : info.arrayForKey("TB_ComplexShapes").dictionaries()) {
    const QMFixture fixture(entry, {object_->xScale(), object_->yScale()}, int(elements.size()) + 1);
    elements.insert(elements.end(), fixture.fixtureShape.begin(), fixture.fixtureShape.end());
    qmFixtures.push_back(fixture);
  }
  const auto body = elements.empty() ? nullptr : physics.addBody(*object_, *kind, elements);
  if (!body) {
    qmFixtures.clear();
    return;
  }
  body->setFixedRotation(info.boolForKey("FixedRot"));
  body->setBullet(info.boolForKey("IsBullet"));
  body->setSleepingAllowed(info.boolForKey("CanSleep"));
  body->setLinearDamping(info.floatForKey("LinearDamping"));
  body->setAngularDamping(info.floatForKey("AngularDamping"));
  body->setAngularVelocity(info.floatForKey("AngularVelocity"));
  body->setGravityScale(info.floatForKey("GravityScale"));
  body->setVelocity(info.pointForKey("LinearVelocity"));
}

// Joints.

std::vector<QMJointRef> QMSprite::jointsList() const {
  auto joints = joints_;
  std::erase_if(joints, [](auto& joint) { return joint->removed(); });
  return joints;
}

QMJointRef QMSprite::jointWithUniqueName(const std::string& name) const {
  for (const auto& joint : jointsList())
    if (joint->qmUniqueName == name) return joint;
  return nullptr;
}

void QMSprite::removeAllAttachedJoints() {
  for (const auto& joint : std::exchange(joints_, {})) joint->removeSelf();
}

// Animations.

void QMSprite::prepareAnimationNamed(const std::string& name) {
  pauseAnimation();
  const auto found = std::ranges::find(animations_, name, &QMAnimationNode::qmUniqueName);
  qmActiveAnimNode = found == animations_.end() ? nullptr : *found;
  if (!qmActiveAnimNode) return;
  qmActiveAnimNode->engineSprite.lock()->setSequence(name);
  qmActiveAnimNode->setCurrentFrame(1);
}

void QMSprite::playAnimation() {
  if (qmActiveAnimNode) qmActiveAnimNode->play();
}

void QMSprite::pauseAnimation() {
  if (qmActiveAnimNode) qmActiveAnimNode->pause();
}

void QMSprite::restartAnimation() {
  if (qmActiveAnimNode) qmActiveAnimNode->setCurrentFrame(1);
  playAnimation();
}

// The path.

void QMSprite::prepareMovementOnPathWithUniqueName(const std::string& name) {
  const auto curve = findCurve(name, levelOf(*object_));
  if (!curve)
    return console("UniqueName " + name + " for path is not valid. Path movement is ignored on sprite " +
                   qmNode(*object_).qmUniqueName);
  stopPathMovement();
  qmPathUniqueName = name;
  qmPathNode = std::make_shared<QMPathNode>(curve->data<QMBezier>().qmPathPoints, *object_, pathDefaults);
  qmPathNode->setStartAtEndPoint(pathDefaults.startAtEndPoint);
}

void QMSprite::startPathMovement() {
  if (qmPathNode) qmPathNode->paused = false;
}

void QMSprite::pausePathMovement() {
  if (qmPathNode) qmPathNode->paused = true;
}

void QMSprite::restartPathMovement() {
  if (qmPathNode) qmPathNode->restart();
}

void QMSprite::stopPathMovement() {
  pausePathMovement();
  qmPathNode = nullptr;
}

void QMSprite::setPaused(bool paused) {
  if (paused) {
    pathWasPausedByLoader_ |= !isPathMovementPaused();
    animationWasPausedByLoader_ |= !isAnimationPaused();
    pausePathMovement();
    pauseAnimation();
    return;
  }
  if (std::exchange(pathWasPausedByLoader_, false)) startPathMovement();
  if (std::exchange(animationWasPausedByLoader_, false)) playAnimation();
}

}  // namespace levels
