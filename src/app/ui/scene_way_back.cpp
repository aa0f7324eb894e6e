/*
 * Puts up the loading layout unless a loading screen already stands, and goes home through a
 * zero-delay timer once shown.
 */
#include "app/ui/scene_way_back.hpp"

#include "app/model/loader/psd_loader/loader.hpp"
#include "app/ui/status/loading.hpp"

namespace app {

void SceneWayBack::onCreate() {
  if (!Loading::stands()) view().insert(LayoutLoader::createLayoutNode("loading"));
}

void SceneWayBack::onShow() {
  timerMgr.setTimeout(
      0, [] { gotoScene(SceneInfo::home(), Loading::stands() ? SceneTransition{} : SceneTransition::back()); });
}

}  // namespace app
