#pragma once
// A small piece of play inside a level: a crane to steer, a house with missing bricks. A level sets it in with the
// action `level_insert_game` or `insert_game` and starts it with `mini_game_play`. When the child has done what a game
// asks, most games run the `onPlayerTrigger` actions of the level's end object, and those carry the level on.
//
// Games find their pieces by the field "ext_id" of the level's objects. The sources of the games, such as
// `building_games.cpp`, begin with a list of these names.
// What the child plays with, a strip of things or a panel with controls, slides in at the bottom of the screen.
//
// A game is a context of its own: its timers, tweens and signals pause with the level and end with the game.

#include "levels/mini_games/toy_sounds.hpp"
#include "levels/triggers/context.hpp"

namespace levels {

/// What a game is made from.
struct MiniGameParts {
  LevelActionContext& ctx;  // the context's host must have a `miniGameGroup`
  Objects objects = {};     // in the order in which the level or the action lists them
  ObjectRef gameEndObject = {};
  /// The settings that a level or an action gives. Games read "ext_typename" (the kind of controls), "ext_ui" (the
  /// panel's document), "ext_speed", "ext_direction", "stickRadius" and "match_type".
  Properties params = {};
};

// The free fields of a level object, see `LevelFields`.
/// Returns a field as a text, which is empty for an absent one.
std::string textField(const engine::DisplayObject&, std::string_view name);
std::optional<double> numberField(const engine::DisplayObject&, std::string_view name);
inline std::string extId(const engine::DisplayObject& object) { return textField(object, "ext_id"); }

class MiniGameBase : public lib::Context {
 public:
  explicit MiniGameBase(const MiniGameParts&);
  virtual ~MiniGameBase();

  /// These slide the panel in and out. Only one game's panel is out at a time: `show` hides those of the others.
  void show();
  virtual void hide();
  virtual void start() {}
  virtual void stop() { isStopped = true; }
  /// Returns the signal that `mini_game_excute` sends when it names none.
  virtual std::string SIG_DEFAULT() const { return ""; }

  /// Cancels all timers of the game, and removes the level's variables of these names, which begin with "$".
  void clear(const std::vector<std::string>& variables = {});
  /// Runs the `onPlayerTrigger` actions of a level object, or those of another trigger. Null does nothing.
  void playerTrigger(const ObjectRef&, std::string_view suffix = "_player_trigger");
  Objects findParts(std::string_view extId) const;
  /// Returns the last object with that "ext_id", or null.
  ObjectRef findPart(std::string_view extId) const;

  LevelActionContext& ctx;
  /// Holds the panel and the things that are dragged. It stays fixed on the screen.
  const std::shared_ptr<engine::Group> view;
  ToySounds sounds;
  const Objects objects;
  const ObjectRef gameEndObject;

 protected:
  /// Makes an object the panel. It waits below the screen until it slides in to this place.
  void setPanel(std::shared_ptr<engine::DisplayObject>, engine::Point);
  /// Returns a setting as a number, or nothing.
  std::optional<double> numberParam(const std::string& name) const;
  std::string textParam(const std::string& name, const std::string& otherwise) const;
  /// Tells whether a variable of the level holds this text.
  bool isVariable(const char* reference, std::string_view text) const;
  /// Runs an action string on an object. Null does nothing.
  void runOn(const ObjectRef&, std::string_view actions);
  /// Switches on the motors of those joints in an object's level whose names contain `pattern`, or off without a speed.
  /// The speed is in degrees a second.
  void setMotors(const ObjectRef&, const std::string& pattern, std::optional<double> speed);
  /// Lets a vehicle drive off to the right, by the joints of its level whose names contain "wheel_joint". Once it has
  /// left the screen, the camera goes back to the car, `onGone` is called, and the end object's trigger runs. Without a
  /// vehicle nothing happens.
  void driveAway(const ObjectRef& vehicle, std::function<void()> onGone);
  /// Hides things that the child has played with, and lets others pass through them.
  static void takeOffStage(const Objects&);

  const Properties params;
  bool isStopped = false;

 private:
  std::shared_ptr<engine::DisplayObject> panel_;
  double shownY_ = 0, hiddenY_ = 0;
  engine::ScopedSubscription others_;
};

}  // namespace levels
