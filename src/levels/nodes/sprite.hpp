#pragma once
// The pictures of a level. A level sprite is an ordinary display object; its body, joints, path and animations are
// reached through the data that it carries.
//
//   qmSprite(*bee).prepareMovementOnPathWithUniqueName("flight");
//   qmSprite(*bee).startPathMovement();
//
// Removing the object ends its animation, its path and its joints.

#include "levels/documents/settings.hpp"
#include "levels/nodes/animation_node.hpp"
#include "levels/nodes/fixture.hpp"
#include "levels/nodes/joint.hpp"
#include "levels/nodes/path_node.hpp"

namespace levels {

/// How a sprite travels once it is put on a path.
struct PathDefaults : PathOptions {
  bool startAtEndPoint = false;
  bool relativeMove = false;  // at the level's start it stays where it is, instead of jumping onto the path
  bool startAtLaunch = false;
};

class QMSprite {
 public:
  /// Makes a sprite that is in no group and has neither body nor path yet. Returns null, after console lines, when its
  /// picture cannot be found. To copy a sprite, pass its `spriteInfo` and `settings`.
  static ObjectRef spriteWithDictionary(const QMDictionary& spriteInfo, const QuillmapSettings&);
  /// Lets another object stand in for a sprite: it gets the sprite's name, tag, level, triggers and description, and
  /// takes over its path. Body, joints and animations stay with the sprite.
  static void handOver(engine::DisplayObject& sprite, engine::DisplayObject& successor);

  QMDictionary spriteInfo;
  QuillmapSettings settings;
  std::string tbSceneName, tbSheetName, tbSpriteName;  // its sprite-sheet document, sheet and frame
  engine::Point qmScale{1, 1};                         // as in the document, negative where it is flipped

  // The body.
  /// Builds the body at the sprite's present place and scale, if the physics world runs and the document asks for one.
  void createPhysicObjectForSprite();
  /// These set the scale and build the body anew at that size.
  void transformScale(double both) { rescale(both, both); }
  void transformScaleX(double x) { rescale(x, object_->yScale()); }
  void transformScaleY(double y) { rescale(object_->xScale(), y); }
  /// The fixtures of its body. There are none without a body.
  std::vector<QMFixture> qmFixtures;

  // Joints.
  void attach(QMJointRef joint) { joints_.push_back(std::move(joint)); }
  std::vector<QMJointRef> jointsList() const;
  /// Returns the first of its joints with that name, or null.
  QMJointRef jointWithUniqueName(const std::string& name) const;
  void removeAllAttachedJoints();

  // Animations. Without a selected animation the commands do nothing.
  /// Selects an animation and shows its first frame, paused. An unknown name leaves none selected.
  void prepareAnimationNamed(const std::string& name);
  /// The selected animation, or null.
  std::shared_ptr<QMAnimationNode> qmActiveAnimNode;
  void playAnimation();
  void pauseAnimation();
  void restartAnimation();
  bool isAnimationPaused() const { return !qmActiveAnimNode || qmActiveAnimNode->paused(); }

  // The path. Without one the commands do nothing.
  PathDefaults pathDefaults;
  /// The name of its path, or nothing.
  std::optional<std::string> qmPathUniqueName;
  /// What moves the sprite along its path. It is null until a path is prepared.
  std::shared_ptr<QMPathNode> qmPathNode;
  /// Puts the sprite on the named curve, paused, in place of an earlier path. The curve is sought in the sprite's own
  /// level and then in all others; without one nothing changes.
  void prepareMovementOnPathWithUniqueName(const std::string& name);
  void startPathMovement();
  void pausePathMovement();
  void restartPathMovement();
  /// Takes the sprite off its path for good; it stays where it is.
  void stopPathMovement();
  bool isPathMovementPaused() const { return !qmPathNode || qmPathNode->paused; }

  /// Freezes path and animation with the level. Resuming starts only what the pause has stopped.
  void setPaused(bool);

 private:
  friend QMSprite& qmSprite(engine::DisplayObject&);
  void rescale(double x, double y);
  void buildBody();

  engine::DisplayObject* object_ = nullptr;  // the object that carries this data
  std::optional<QMDictionary> physicalInfo_;
  std::vector<QMJointRef> joints_;
  std::vector<std::shared_ptr<QMAnimationNode>> animations_;
  bool pathWasPausedByLoader_ = false, animationWasPausedByLoader_ = false;
};

/// Returns the sprite data of an object. An object that is no level sprite gets empty data.
QMSprite& qmSprite(engine::DisplayObject&);

}  // namespace levels
