#include "app/screens/result/scene_draw_complete.hpp"

#include "app/layout/layout_loader.hpp"
#include "app/screens/loading.hpp"

namespace app {

void SceneDrawComplete::onCreate() {
  view().insert(LayoutLoader::createLayoutNode("loading"));
  sounds_.emplace("play");
  auto& card = *view().add<GameEntryCard>(*this, info.character, starsForScore(info.score), exits());
  timerMgr.setTimeout(300, [this, &card] { Loading::destroy(guard([this, &card] { present(card); })); });
}

CardExits SceneDrawComplete::exits() const {
  return {
      .back = [this] { Loading::leaveFor(getGameBackScene(info.pageNo)); },
      .edit = [this] { Loading::leaveFor(SceneInfo::draw(info.pageNo, SceneData::reedit(info.character))); },
      .play =
          [this](const std::string& game) { Loading::leaveFor(SceneInfo::game(info.pageNo, info.character, game)); }};
}

void SceneDrawComplete::present(GameEntryCard& card) {
  card.popup();
  lib::app().sounds->play("play_build_finish");
  timerMgr.setTimeout(300, [&card] { card.starAnimation(); });
}

}  // namespace app
