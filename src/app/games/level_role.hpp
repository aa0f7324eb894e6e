#pragma once
// Level objects that come alive: an animated role takes the place of a flat sprite. The action "spine" does it in a
// level's triggers, and the drawing that a child has finished does it too.

#include "app/games/game_role.hpp"
#include "levels/triggers/context.hpp"

namespace app {

/// The body that a role gets in the place of a sprite's.
struct RoleBody {
  std::string kind = "none";  // "static", "kinematic" or "dynamic"; anything else gives none
  /// In the skeleton's coordinates, with the material of the sprite. Without any, the body is a sensor around the role.
  std::vector<engine::Bounds> boxes = {};
};

/// Lets a role stand on the sprite's middle, no wider than the sprite, and mirrored and turned like it. The role takes
/// over its name, its triggers and its path, so whatever meant the sprite means the role from now on. The sprite itself
/// is hidden and stops nothing. The role moves only while it is on the screen; with `pathWaits` that goes for its path
/// too. It ends with the level.
void takePlace(levels::LevelActionContext&, engine::DisplayObject& sprite, const std::shared_ptr<GameRole>&,
               const RoleBody& = {}, bool pathWaits = false);

/// Returns the role that has taken the object's place, or that the object is. Returns null if there is none.
std::shared_ptr<GameRole> roleOf(const engine::DisplayObject&);

/// Returns the name with which the sounds of a level's roles begin.
std::string roleContextName(const levels::LevelActionContext&);

/// Plays an animation once and then, endlessly or once, the one `after` it. Without that it plays only the first, which
/// goes on as it is if it plays already. An empty name clears the track.
void playOn(GameRole&, const std::string& animation, const std::string& after, int track, bool loops);

}  // namespace app
