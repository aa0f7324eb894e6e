#pragma once
// The actions that a level's triggers can use. Each file of this folder adds those of one family; the function that
// gives them all to a host is `app::levelActions()`, which knows the actions with paper characters too.

#include "levels/triggers/action.hpp"

namespace levels {

void addCarActions(ActionManager&);       // speed, stop, car_..., game_end, camera...
void addDragActions(ActionManager&);      // enable_drag, disable_drag, draggable
void addEffectActions(ActionManager&);    // fountain, cloud, dark, desert_dust, snow_dust
void addJointActions(ActionManager&);     // bind, unbind, qm_create_joint, qm_joint_ctrl, remove_joint, rope
void addLogicActions(ActionManager&);     // collide_began, collide_ended, counter, if, let, set, set_level_props
void addMiniGameActions(ActionManager&);  // level_insert, level_insert_game, insert_game, mini_game_..., stop_npc_car
void addMotionActions(ActionManager&);    // move_left_right, move_up_down, move_to, rotate, rotate_to, path
void addObjectActions(ActionManager&);    // destroy, physic_to_dynamic, physic_to_static, physic_boundary, prop
void addSoundActions(ActionManager&);     // audio, audio_bg
void addWaterActions(ActionManager&);     // water, waterpool
void addWeatherActions(ActionManager&);   // weather

}  // namespace levels
