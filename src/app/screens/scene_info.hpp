#pragma once
// The app's screens, and what each is told when it is entered.
//
//   gotoScene(SceneInfo::gallery(3));
//   gotoScene(SceneInfo::draw(1, SceneData::course(course.source())));
//
// A screen receives its parameters by deriving from `SceneWith<Params>`.

#include <any>
#include <optional>
#include <string>

#include "app/character/character_source.hpp"

namespace app {

/// A page of the course list or of a gallery, counted from 1. Editor and games only pass it on, for the way back.
using PageNo = std::optional<int>;

/// The parameters of the course list and of both galleries.
struct ListParams {
  PageNo pageNo = {};
};

/// What the editor begins with.
struct SceneData {
  enum class Mode { free, course, reedit };
  Mode mode = Mode::free;
  CharacterSource source = {};  // the course to build after, or the work to edit again; empty in free mode

  static SceneData free() { return {}; }
  static SceneData course(CharacterSource course) { return {Mode::course, std::move(course)}; }
  static SceneData reedit(CharacterSource work) { return {Mode::reedit, std::move(work)}; }
};

/// The parameters of the editor.
struct DrawParams {
  PageNo pageNo = {};
  SceneData sceneData = {};
};

/// The parameters of the result screen.
struct DrawCompleteParams {
  PageNo pageNo = {};
  CharacterSource character = {};    // the work that was saved
  std::optional<double> score = {};  // 0 to 100; only a course has one
};

/// The parameters of the screen that hosts the games.
struct GameParams {
  PageNo pageNo = {};
  CharacterSource character = {};  // the child's work
  std::string gameName = {};       // a key of the game table, such as "game1"
};

/// The parameters of the car game.
struct CarParams {
  PageNo pageNo = {};
  int levelID = 30;                // the road; from 30 on it is a random one
  CharacterSource work = {};       // the car; by default the first sample
  bool isFromLevelSelect = false;  // then the way out leads back there, and else to the home screen
};

/// The parameters of the level select.
struct LevelSelectParams {
  PageNo pageNo = {};
  CharacterSource work = {};  // the car to drive; without one no level can be opened
};

struct SceneInfo {
  std::string name;
  std::any params = {};

  static SceneInfo home() { return {"app.ui.scene_home"}; }
  /// The course list.
  static SceneInfo select(PageNo pageNo = {}) { return {"app.ui.scene_select", ListParams{pageNo}}; }
  static SceneInfo gallery(PageNo pageNo = {}) { return {"app.ui.scene_gallery", ListParams{pageNo}}; }
  /// The online gallery.
  static SceneInfo webview(PageNo pageNo = {}) { return {"app.ui.scene_webview", ListParams{pageNo}}; }
  static SceneInfo game(PageNo pageNo = {}, CharacterSource character = {}, std::string gameName = {}) {
    return {"app.ui.scene_game", GameParams{pageNo, std::move(character), std::move(gameName)}};
  }
  /// The car game. No button leads there.
  static SceneInfo car(const CarParams& params = {}) { return {"app.ui.scene_car", params}; }
  /// The levels of the car game. No button leads there.
  static SceneInfo level_select(PageNo pageNo = {}, CharacterSource work = {}) {
    return {"app.ui.scene_level_select", LevelSelectParams{pageNo, std::move(work)}};
  }
  /// The editor.
  static SceneInfo draw(PageNo pageNo = {}, SceneData sceneData = {}) {
    return {"app.ui.scene_draw", DrawParams{pageNo, std::move(sceneData)}};
  }
  /// The result screen.
  static SceneInfo draw_complete(PageNo pageNo = {}, CharacterSource character = {}, std::optional<double> score = {}) {
    return {"app.ui.scene_draw_complete", DrawCompleteParams{pageNo, std::move(character), score}};
  }
};

}  // namespace app
