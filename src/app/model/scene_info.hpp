#pragma once
// The app's screens, and what each is told when it is entered: gotoScene(SceneInfo::gallery(3));

#include <memory>
#include <optional>
#include <string>

#include "engine/json/json.hpp"

namespace app {

struct SceneParams {
  std::optional<int> pageNo = {};  // of the list to return to
  std::string dataPath = {};       // folder of a work
  std::string gameName = {};
  std::shared_ptr<const engine::Json> sceneData = {};  // what the editor begins with
  bool isFreeMode = false;
  std::optional<double> score = {};
};

struct SceneInfo {
  std::string name;
  SceneParams params = {};

  using Page = std::optional<int>;
  static SceneInfo home() { return {"app.ui.scene_home"}; }
  static SceneInfo select(Page pageNo = {}) { return {"app.ui.scene_select", {pageNo}}; }
  static SceneInfo gallery(Page pageNo = {}) { return {"app.ui.scene_gallery", {pageNo}}; }
  /// The online gallery.
  static SceneInfo webview(Page pageNo = {}) { return {"app.ui.scene_webview", {pageNo}}; }
  static SceneInfo game(Page pageNo, std::string dataPath, std::string gameName) {
    return {"app.ui.scene_game", {pageNo, std::move(dataPath), std::move(gameName)}};
  }
  /// The editor.
  static SceneInfo draw(Page pageNo, std::shared_ptr<const engine::Json> sceneData, bool isFreeMode) {
    return {"app.ui.scene_draw", {.pageNo = pageNo, .sceneData = std::move(sceneData), .isFreeMode = isFreeMode}};
  }
  static SceneInfo draw_complete(Page pageNo, std::string dataPath, std::optional<double> score) {
    return {"app.ui.scene_draw_complete", {.pageNo = pageNo, .dataPath = std::move(dataPath), .score = score}};
  }
};

}  // namespace app
