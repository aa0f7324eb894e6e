#pragma once
// Turns the triggers of level objects into signals that run actions. A trigger is a property of an object's custom
// class: its name tells when it fires, and its value is an action string, from which all white space is removed.
//
//   onLoad                                once, when all objects of a `parseAndRegister` call are parsed
//   onTouch                               once, when a finger comes down on the object; the touch goes on
//   onButtonPress, onButtonRelease        at the start and the end of every press; the object becomes a button
//   onCollidedWith, onCollidedWithEnded   once, 10 ms after it meets or leaves the object named in "with=NAME;"
//   onRptCollidedWith, ...WithEnded       the same, every time
//   onCounter                             once, in the first frame in which its count is the one in "value=NUMBER;"
//   onRptCounter                          in every such frame
//   onRoleCollied, onCarEnd               once, 20 ms after the car first meets or leaves it
//   onRepeatableCollided, onReCarEnd      the same, every further time
//   onPlayerTrigger, onCamera             when a mini-game or a camera action raises them
//
// The quoted segments stand before the actions. Each of the four car triggers has a twin whose name ends in "1", and
// may begin with "from=SIDE;" to fire only when the car comes from the left, right, top or bottom.

#include "levels/triggers/context.hpp"

namespace levels {

/// What the parser keeps on an object.
struct Triggers {
  /// The actions of each trigger, by the trigger's name.
  std::map<std::string, std::vector<ActionRef>> actions;
  /// The count that its counter trigger watches and that actions change. It is empty without such a trigger.
  std::optional<double> actionCounterValue;
  /// The number of its present contacts with the car. It is empty without a car trigger.
  std::optional<int> collideCount;
  /// These are true while its one-shot car triggers have yet to fire.
  bool collidedWithCarStart = false, collidedWithCarEnd = false;
  /// Set this before another object parses the same triggers in its place. It then runs the rest of a load list.
  bool takenOver = false;
};

/// What the car triggers need of a car. A host that has one provides it to the context.
class TriggerCar {
 public:
  virtual ~TriggerCar() = default;
  /// Registers a callback for the collisions of the car's body and wheels.
  virtual engine::Subscription addCollisionCallBack(std::function<void(engine::Collision&)>) = 0;
  virtual engine::Bounds contentBounds() const = 0;
};

/// Sets up triggers. They last as long as the context, also when the parser is destroyed earlier.
class Parser {
 public:
  /// Becomes the context's `parser`.
  explicit Parser(LevelActionContext&);
  Parser(const Parser&) = delete;
  ~Parser() { ctx_.parser = nullptr; }

  /// Sets up the triggers of one object. Throws at the first mistake in them; what was set up before it stays.
  void parse(engine::DisplayObject&);
  /// Parses all objects and then runs their load triggers, in the list's order. Those may parse further objects, and
  /// may end the level: then this returns at once.
  void parseAndRegister(Objects);
  /// Lets the context's `TriggerCar` fire the car triggers. Throws when it has none.
  void addCarCollisionTrigger();

  /// Silences an object's triggers, except `onCamera`, `onCarEnd` and those with a side.
  void clearSignal(engine::DisplayObject&);
  /// Makes the parsed actions that act on one object act on another. Objects with only a load trigger are passed over.
  void replaceTarget(const engine::DisplayObject& old, engine::DisplayObject& replacement);

  /// Returns the objects of a level whose counter trigger can still fire.
  Objects counters(const QuillmapLoader* level) const;

 private:
  struct Rule;
  using WeakObjects = std::vector<std::weak_ptr<engine::DisplayObject>>;
  struct Counter {
    std::weak_ptr<engine::DisplayObject> object;
    std::shared_ptr<const bool> isArmed;  // false once a trigger that fires only once has done so
  };

  void parseTrigger(engine::DisplayObject&, const Rule&, std::string text);
  /// Sets up what raises the trigger. `parameter` is the value of its leading segment.
  void installSource(engine::DisplayObject&, const Rule&, const std::optional<std::string>& parameter);
  void watchTouch(engine::DisplayObject&, const Rule&);
  void watchPartner(engine::DisplayObject&, const Rule&, const std::string& partnerName);
  void watchCounter(engine::DisplayObject&, const Rule&, std::optional<double> goal);
  /// Returns a function that raises one of the object's signals.
  std::function<void()> raiser(engine::DisplayObject&, std::string_view suffix) const;

  LevelActionContext& ctx_;
  WeakObjects awaitingLoad_, withOtherTriggers_;
  std::vector<Counter> counters_;
};

}  // namespace levels
