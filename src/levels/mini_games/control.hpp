#pragma once
// The base of the games in which a child steers things with a panel of controls: `Controller` tells how these are
// paired. A level's document names the game, the panel and the kind of its controls with
//
//   onLoad=set_level_props,script=control,ui=lift,ui_type=controller_console
//
// The level's own triggers decide when the game is over.

#include "levels/mini_games/controller.hpp"
#include "levels/mini_games/mini_game_base.hpp"

namespace levels {

class Control : public MiniGameBase {
 public:
  explicit Control(const MiniGameParts& parts) : Control(parts, {}) {}

  /// Slides the panel in, and its controls answer. Does nothing while `isStopped` is set.
  void start() override;
  /// Slides the panel out, and its controls are switched off. A game that must not start again sets `isStopped`, too.
  void stop() override;
  /// Hands what a control reports to the `onPlayerTrigger` actions of an object.
  virtual void onControlUpdate(const ObjectRef&, const ControlUpdate&);

  /// The radius of a crank, in place of the one in the panel's document.
  const std::optional<double> stickRadius;
  /// With 1 or -1, a crank reports only speeds of that sign.
  std::optional<double> direction;

 protected:
  /// What a kind of game has in place of the settings that a level leaves out.
  struct Defaults {
    const char *typeName = "controller_base", *ui = "";
    std::optional<double> stickRadius = {};
  };
  Control(const MiniGameParts&, const Defaults&);

  std::unique_ptr<Controller> controller;
};

/// Returns the `onPlayerTrigger` actions of a level object.
std::vector<ActionRef>& steeredActions(engine::DisplayObject&);

}  // namespace levels
