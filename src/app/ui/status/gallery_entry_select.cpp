/*
 * Offers to edit a character or to play one of up to three games with it. editOrPlay prepares the
 * calls for a saved work, open adds the popup to a parent and lets it grow from the tapped object,
 * and the constructor wires the layout's buttons. The choices and the close button run their call
 * through leaveBy, which removes the popup first.
 */
#include "app/ui/status/gallery_entry_select.hpp"

#include "app/lib/scene_helper.hpp"
#include "app/lib/widget_helper.hpp"
#include "app/model/works.hpp"
#include "app/ui/psd_ui_manager.hpp"
#include "app/ui/status/loading.hpp"
#include "lib/app.hpp"

namespace app {

Entry::Calls Entry::editOrPlay(const Work& work, int pageNo) {
  const CharacterSource source = work.source();
  Calls calls{.editCall = [=] { Loading::leaveFor(SceneInfo::draw(pageNo, SceneData::reedit(source))); }};
  // For a free cut the game call stays empty, and a game button then only closes the popup.
  if (!work.isFreeCut())
    calls.gotoGameCallBack = [=](const std::string& game) {
      Loading::leaveFor(SceneInfo::game(pageNo, source.folder, game));
    };
  return calls;
}

void Entry::open(lib::Context& ctx, engine::Group& parent, const engine::DisplayObject& tapped, const Calls& calls) {
  parent.add<Entry>(ctx, calls)->popup({.from = tapped.toContent({}), .scale = 0.01});
}

Entry::Entry(lib::Context& ctx, const Calls& calls) : Trans(ctx) {
  name = "entry";
  lib::addDimmer(*this);
  const PsdUiManager ui(ctx, *this, "gallery_entry_select", true);
  const auto addChoice = [&](const std::string& key, const std::function<void()>& call) {
    ui.registerButtonAction(key, [&ctx, &button = *ui.getChild(key), leave = leaveBy(call)] {
      WidgetHelper::releaseAnimate(ctx, button, leave);
    });
  };

  addChoice("edit", calls.editCall);
  ui.getChild("edit")->setVisible(calls.editCall != nullptr);
  for (const std::string number : {"1", "2", "3"}) {
    const std::string game = "game" + number;
    // A layout may offer fewer games; those it lacks are passed over.
    if (!ui.getLayout()->find(game)) continue;
    addChoice(game, [game, play = calls.gotoGameCallBack] {
      if (play) play(game);
    });
    // Without the edit button the games spread out: "game2", for instance, takes the x of the
    // layout's element "2".
    if (!calls.editCall) ui.getChild(game)->setX(ui.getChild(number)->x());
  }
  ui.registerButtonAction("close", [this, leave = leaveBy(calls.cancelCall)] { onClose(leave); });

  ui.getLayout()->centering();
  ui.getLayout()->setPosition(lib::app().screen.cx, lib::app().screen.cy);
  extend(ui.getLayout());
}

std::function<void()> Entry::leaveBy(std::function<void()> call) {
  return guard([this, call = std::move(call)] {
    const auto next = call;  // a copy, because the removal may free this callback
    remove();
    if (next) next();
  });
}

}  // namespace app
