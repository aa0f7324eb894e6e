#pragma once
// A friend and its things: it eats, plays the flute, unpacks presents, has its photo taken, grows bored and falls
// asleep. No button of the app leads here yet; the player opens it as "play_page:5".
//
// A child lifts a thing off the shelf, which begins the thing's action, and lets go of it anywhere: the thing flies to
// the friend. Back on the shelf it is put away. Taken out of the friend's hands it pauses.
//
// What happens is told to the actions by `signals`:
//   "on_touch"         engine::TouchEvent, for every finger
//   "on_member_touch"  MemberTouch, for a finger that came down on a part of the face
//   "on_TYPE_ready"    std::shared_ptr<engine::DisplayObject>: a thing is in the child's hand, such as "on_dizi_ready"
//   "on_TYPE_start", "on_TYPE_stop"      the child has given it to the friend, or put it back
//   "on_camera_capture", "on_music_play" a button
//   "on_test_play"     std::string, the name of an emotion to play

#include <map>

#include "app/character/spine_monster.hpp"
#include "app/layout/psd_ui_manager.hpp"
#include "app/screens/my_scene.hpp"
#include "lib/logic/action_manager.hpp"
#include "lib/sound/sound_set.hpp"

namespace app {

struct MemberTouch {
  engine::TouchPhase phase;
  CharacterPart& target;
  bool on;  // whether the finger is still on the part
};

/// What an action is begun with.
struct ActionProperties {
  std::shared_ptr<engine::DisplayObject> target = {};  // the thing in the child's hand
  std::string eventName = {};                          // its type, such as "dizi"
  std::string aniName = {};                            // for "play_test", an emotion
};

class ShowPage : public SceneWith<CharacterSource> {
 public:
  /// Ends the running action and begins another before it returns.
  void addAction(const std::string& name, const ActionProperties& = {});
  /// Show and hide the shelf's things and the buttons. When they appear, whatever still lies about returns to its
  /// place.
  void showTriggers();
  void hideTriggers();
  /// Returns the types of the things on the shelf.
  std::vector<std::string> triggerButtons() const;
  const std::string& currentAction() const { return visit_->actions.getCurrentActionName(); }

  SpineMonster& role() const { return *visit_->role; }
  /// Returns the group in which the things fly about, in content coordinates.
  engine::Group& hands() const { return *visit_->hands; }

 private:
  struct Visit {
    lib::SoundSet sounds{"show_"};
    std::shared_ptr<SpineMonster> role;
    std::shared_ptr<engine::Group> triggers, hands;
    std::map<std::string, std::shared_ptr<engine::Group>> places;             // on the shelf, by type
    std::map<engine::TouchId, std::weak_ptr<engine::DisplayObject>> members;  // what each finger came down on
    lib::ActionManager actions;
  };

  void onCreate() override;
  void onDestroy() override;
  void addThing(const std::string& type, const std::shared_ptr<engine::Group>& place);
  void pickUp(const std::string& type, const engine::TouchEvent&);
  void carry(const std::string& type, engine::DisplayObject&, const engine::TouchEvent&);
  void onTouch(engine::TouchEvent&);
  void putBack(engine::DisplayObject&);

  PerVisit<Visit> visit_{*this};
};

}  // namespace app
