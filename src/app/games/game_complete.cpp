#include "app/games/game_complete.hpp"

#include <array>

#include "app/games/game_character.hpp"
#include "app/lib/widget_helper.hpp"
#include "app/model/loader/psd_loader/loader.hpp"
#include "lib/app.hpp"
#include "lib/ui/component/button.hpp"

namespace app {

GameComplete::GameComplete(lib::Context& ctx, const CharacterSource& character, GameExits exits)
    : Trans(ctx), ctx_(ctx), exits_(std::move(exits)) {
  name = "gameEnd";
  setVisible(false);
  lib::addDimmer(*this);
  const auto panel = LayoutLoader::createLayoutNode("game_complete");
  insert(panel);
  panel->centering();
  panel->setPosition(lib::app().screen.cx, lib::app().screen.cy);
  extend(panel);

  addCharacter(*panel->getChild<engine::Group>("role"), character);
  auto &back = *panel->getChild("back"), &edit = *panel->getChild("edit"), &game = *panel->getChild("game");
  addButton(back, [this, &back] { WidgetHelper::releaseAnimate(ctx_, back, exits_.back); });
  addButton(edit, [this, &edit] { WidgetHelper::releaseAnimate(ctx_, edit, exits_.edit); });
  addButton(game, [this, &game] { chooseGame(game); });
}

void GameComplete::addCharacter(engine::Group& place, const CharacterSource& source) {
  constexpr double margin = 100;
  const LayoutElement& info = infoOf(place);
  const auto frame = place.add<engine::Container>(info.width, info.height);
  monster_ = spawnCharacter(*frame, source, {.noCanvas = true, .noColor = true});
  monster_->stopUpdate();
  monster_->setScale(monster_->scaleToFit({info.width - margin, info.height - margin}));
  monster_->listen<engine::TouchEvent>([this](engine::TouchEvent& touch) {
    static constexpr std::array danceList{"scare", "scare2", "greeting", "greeting2"};
    if (touch.phase != engine::TouchPhase::began) return false;
    monster_->playAction(danceList[animationIndex_++ % danceList.size()]);
    return true;
  });
}

void GameComplete::addButton(DisplayObject& element, std::function<void()> onRelease) {
  auto& button = lib::Component::add<lib::Button>(element);
  button.sigRegister(lib::Button::SIG_ON_PRESS, [this] { ctx_.sndMgr->tap(); });
  button.sigRegister(lib::Button::SIG_ON_RELEASE, std::move(onRelease));
}

void GameComplete::chooseGame(const DisplayObject&) { exits_.restart({}); }

void GameComplete::start() {
  setVisible(true);
  popup();
  monster_->startUpdate();
  sounds_.emplace("play");
  lib::app().sounds->play("play_game_finish");
  ctx_.timerMgr.setTimeout(300, [this] { monster_->playAction("greeting1"); });
}

}  // namespace app
