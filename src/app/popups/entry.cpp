#include "app/popups/entry.hpp"

#include "app/screens/loading.hpp"
#include "app/screens/my_scene.hpp"
#include "app/works/works.hpp"

namespace app {

Entry::Calls Entry::editOrPlay(const Work& work, int pageNo) {
  const CharacterSource source = work.source();
  Calls calls{.editCall = [=] { Loading::leaveFor(SceneInfo::draw(pageNo, SceneData::reedit(source))); }};
  if (!work.isFreeCut())
    calls.gotoGameCallBack = [=](const std::string& game) { Loading::leaveFor(SceneInfo::game(pageNo, source, game)); };
  return calls;
}

void Entry::open(lib::Context& ctx, engine::Group& parent, const engine::DisplayObject& tapped, const Calls& calls) {
  parent.add<Entry>(ctx, calls)->popup({.from = tapped.toContent({}), .scale = 0.01});
}

/// The layout has a button "game<n>" for each game, and a placeholder "<n>" where it stands when there is no "edit".
Entry::Entry(lib::Context& ctx, const Calls& calls) : LayoutPopup(ctx, "gallery_entry_select") {
  name = "entry";
  addWayOut("edit", calls.editCall);
  if (!calls.editCall) layout_->getChild("edit")->setVisible(false);
  for (int number = 1; layout_->find("game" + std::to_string(number)); ++number) {
    const std::string game = "game" + std::to_string(number);
    addWayOut(game, [game, play = calls.gotoGameCallBack] { play(game); });
    if (!calls.editCall) layout_->getChild(game)->setX(layout_->getChild(std::to_string(number))->x());
  }
  addCloseButton(calls.cancelCall);
  lib::ignoreDrumming(*this);
}

}  // namespace app
