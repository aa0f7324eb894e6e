#pragma once
// The living character of every screen but the editor. It blinks from the start, and its origin is its middle.
// `remove()` ends it, also from inside one of its callbacks.
//
//   if (const auto document = CharacterDocument::load(source)) {
//     auto dancer = group.add<SpineMonster>(*document);
//     dancer->playAnim("home1", {.onComplete = [this] { nextDance(); }});
//   }

#include "app/lib/spine_helper/monster_play_manager.hpp"

namespace app {

class SpineMonster : public engine::Group {
 public:
  /// At the size that characters have on this device.
  explicit SpineMonster(const CharacterDocument&, PartOptions = PartOptions::playing());
  /// As it is.
  explicit SpineMonster(std::shared_ptr<CombinationObject>);
  const char* kind() const override { return "monster"; }

  /// Without body and face it plays nothing, and calls nothing back.
  bool canPlay() const { return playMgr_.isStarted(); }
  /// Its size at rest.
  engine::Size initRect() const { return initRect_; }
  /// Returns the usual scale, or a smaller one if the character at rest would not fit into the room with it.
  double scaleToFit(engine::Size room, double usualScale = 1) const;

  /// With the whole body and the face, as far as they know the name. They come to rest afterwards; the body not when
  /// it loops or has more queued.
  void playAction(std::string_view name, AnimationOptions = {});
  /// With the body alone, which stays in the last pose. Throws for an unknown name.
  void playAnim(std::string_view name, AnimationOptions = {});
  /// The same, behind all that is playing or waiting.
  void queueAnim(std::string_view name, AnimationOptions = {});
  /// From now on one animation cuts into the next instead of blending: for steps on a beat.
  void notMixAnimation() { spine().mixAll(0); }

  // Of the body: the face goes on.
  void pause() { spine().pause(); }
  void resume() { spine().resume(); }
  void stopUpdate() { spine().stopUpdate(); }
  void startUpdate() { spine().startUpdate(); }

  /// The template, on whose track 0 it dances.
  SpineAnimation& spine() const { return playMgr_.spine(); }
  /// Nothing when it has none.
  CharacterPart* face() const { return playMgr_.face(); }
  /// By "body", "head", "handL", "handR", "legL" or "legR".
  CharacterPart* findTarget(std::string_view bone) const { return playMgr_.findTarget(bone); }

 private:
  CombinationObject& adopt(std::shared_ptr<CombinationObject>);

  CombinationObject& role_;
  MonsterPlayManager playMgr_;
  engine::Size initRect_;
};

}  // namespace app
