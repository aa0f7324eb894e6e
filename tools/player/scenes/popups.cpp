/*
 * Opens each of the app's popups from a button and writes down what was chosen. The two free
 * functions build their dialogs on Popup, which supplies the dimmer, the panel and the close
 * button, and they report a choice through the callbacks they are given. The scene passes its own
 * `tell` to them, and `leaveCard` to the two cards, so that all choices end in the same line of
 * text. A second line counts living objects and listeners, which shows whether a closed popup has
 * released its own.
 */
#include "popups.hpp"

#include "app/controls/dot_pager.hpp"
#include "app/controls/grid_layout.hpp"
#include "app/controls/widget_helper.hpp"
#include "app/games/game_complete.hpp"
#include "app/popups/trans.hpp"
#include "app/screens/loading.hpp"
#include "app/screens/result/game_entry_card.hpp"
#include "app/works/course.hpp"
#include "engine/run.hpp"
#include "lib/app.hpp"
#include "lib/controls/pager_slide_view.hpp"
#include "lib/graphics/color.hpp"
#include "lib/graphics/debug_overlay.hpp"
#include "lib/graphics/display_ext.hpp"
#include "lib/graphics/images.hpp"

namespace scenes {
namespace {

using app::WidgetHelper::tapThen;
using engine::Bounds, engine::Group;

const std::string entryPictures = "assets/psd/gallery_entry_select/images/";

/// A panel in the middle of the screen, with a button that closes it.
struct Popup {
  // A Popup is a short-lived handle: the Trans and the panel belong to the display tree and stay
  // when it goes out of scope. Callbacks must therefore capture `trans` and not the Popup. `trans`
  // has to be declared before `panel`, as members are initialised in that order and the panel is
  // added to it.
  Popup(lib::Context& owner, Group& parent, const std::string& picture)
      : trans(*parent.add<app::Trans>(owner)), panel(*trans.add<Group>()) {
    trans.name = "popup";
    lib::addDimmer(trans)->toBack();
    panel.setPosition(lib::app().screen.cx, lib::app().screen.cy);
    // The picture sits at the panel's origin, so its bounds run from negative to positive values
    // and the corners can be used directly as positions.
    size = lib::app().images->newImageRect(panel, picture)->localBounds();
    // Removal waits for the callback of onClose, unlike a choice in the dialogs below, which
    // removes the popup at once.
    const auto shut = [popup = &trans](auto&) { popup->onClose([popup] { popup->remove(); }); };
    const auto close =
        lib::ui::newButton({.image = entryPictures + "close.png", .overScale = 0.95, .onEvent = tapThen(owner, shut)});
    close->name = "close";
    close->setPosition(size.xMax - 60, size.yMin + 60);
    panel.insert(close);
    trans.extend(panel.ref());
    trans.popup({.scale = 0.01});
  }

  app::Trans& trans;
  Group& panel;
  Bounds size;  // of the panel, around its middle
};

}  // namespace

void createEntrySelectPage(lib::Context& owner, Group& parent, const std::vector<std::string>& list,
                           const std::vector<std::function<void(const std::string&)>>& callBackList) {
  const Popup popup(owner, parent, "assets/images/scene/common/entry_base.png");
  const auto pages = popup.panel.add<lib::PagerSlideView>(lib::PagerOptions{.width = popup.size.width(),
                                                                            .height = popup.size.height(),
                                                                            .rows = 2,
                                                                            .columns = 3,
                                                                            .recordNum = int(list.size()),
                                                                            .paddings = {100, 100, 100, 100}});
  // The lists are copied into the renderer, because cells can be built after this function has
  // returned, for instance when a page is turned.
  pages->attachCellRender([&owner, &trans = popup.trans, list, callBackList](const lib::PagerSlideViewCell& cell) {
    // Cell ids count from 1.
    const size_t index = cell.id - 1;
    // There may be fewer callbacks than names. With 7 names and 4 callbacks, the fifth has index 4
    // and gets an empty function, so a tap on it just closes the popup.
    const auto choose = [&trans, name = list[index],
                         call = index < callBackList.size() ? callBackList[index] : nullptr](auto&) {
      trans.remove();
      if (call) call(name);
    };
    const auto button = lib::ui::newButton(
        {.image = entryPictures + list[index] + ".png", .canMoved = true, .onEvent = tapThen(owner, choose)});
    button->name = list[index];
    return button;
  });
  const auto dots = popup.panel.add<app::DotPager>();
  dots->setPosition(-app::DotPager::spacing / 2, popup.size.yMax - 130);
  // Pages and dots drive each other: a tapped dot turns the page, and a rendered page updates the
  // dots. Both are children of the same panel and hold plain pointers, since shared ones would
  // keep the pair alive.
  dots->onSelectPage = [pages = pages.get()](int page) { pages->swithToPage(page); };
  pages->attachPagerRender([dots = dots.get()](auto& shown) {
    // A single page gets no dots. At 2 x 3 cells a page, 6 names need one page and 7 need two.
    if (shown.getTotalPageNum() > 1) dots->render(shown.getCurrentPageNo(), shown.getTotalPageNum());
  });
  // Comes after both renderers are attached, so that the first page already has its buttons and
  // dots.
  pages->render();
  // The close button was inserted by Popup before the pages, which would otherwise lie above it.
  popup.panel.find("close")->toFront();
}

void createTestLevelList(lib::Context& owner, Group& parent, const std::function<void(int)>& callbackfunc) {
  const Popup popup(owner, parent, "assets/images/scene/common/number_base.png");
  const Bounds page{popup.size.xMin + 100, popup.size.yMin + 100, popup.size.xMax - 100, popup.size.yMax - 100};
  // A grid of 7 by 7, set 100 units in from the edges of the panel. The loop follows the number of
  // places returned, so the buttons and their positions cannot get out of step.
  const auto places = app::layout::layoutSetting({.page = page, .row = 7, .column = 7}, 49);
  for (int number = 1; number <= int(places.size()); ++number) {
    // The callback and the number are copied, as the buttons outlive this call. The popup is
    // removed before the number is reported.
    const auto choose = [&trans = popup.trans, callbackfunc, number](auto&) {
      trans.remove();
      callbackfunc(number);
    };
    const auto button = lib::ui::newButton({.image = "assets/images/scene/select/ui6-heidian-2.png",
                                            .overScale = 1,
                                            .label = lib::ButtonLabel{.text = std::to_string(number),
                                                                      .size = 72,
                                                                      .font = engine::Font::app,
                                                                      .textColor = lib::hexColor("#243063cc")},
                                            .normalTouchBounds = true,
                                            .onEvent = tapThen(owner, choose)});
    button->name = std::to_string(number);
    button->setPosition(places[number - 1].x, places[number - 1].y);
    popup.panel.insert(button);
  }
}

void PopupsScene::onCreate() {
  const auto& screen = lib::app().screen;
  lib::addFullScreenBackground(view(), "assets/psd/loading/images/bg.jpg");
  const auto told = addLine({screen.cx, screen.cy + 760}, 90);
  told->name = "told";
  sounds_.emplace("play");

  const auto tell = [told](const std::string& choice) {
    lib::app().log.debug("chosen: " + choice);
    told->setText(choice);
  };
  // The open card is found by its name, which is why both openers of cards below call theirs
  // "popup".
  const auto leaveCard = [this, tell](const std::string& way) {
    view().find("popup")->remove();
    tell(way);
  };
  // `play` hands its own word to leaveCard; the other two exits have none and are wrapped with a
  // fixed one.
  const app::CardExits exits{.back = [=] { leaveCard("back"); }, .edit = [=] { leaveCard("edit"); }, .play = leaveCard};
  const app::CharacterSource character = app::Course{"5"}.source();

  const double left = screen.cx - 330, right = screen.cx + 330, upper = screen.cy - 420, lower = screen.cy + 260;
  addOpener("completion", "psd/show/images/game", {left, upper}, [=, this] {
    const auto card = view().add<app::GameComplete>(*this, character, exits);
    card->name = "popup";
    card->start();
  });
  addOpener("result", "psd/show/images/star-full", {right, upper}, [=, this] {
    const auto card = view().add<app::GameEntryCard>(*this, character, 4, exits);
    card->name = "popup";
    // The stars wait until the card has finished popping up.
    card->popup({.onComplete = [&card = *card] { card.starAnimation(); }});
  });
  addOpener("entries", "psd/gallery_entry_select/images/game1", {left, lower}, [=, this] {
    const std::vector<std::string> list{"game1", "game2", "game3", "edit", "game3", "game1", "game2"};
    // One callback is needed for each entry, so `tell` is repeated seven times.
    createEntrySelectPage(*this, view(), list, std::vector<std::function<void(const std::string&)>>(list.size(), tell));
  });
  const auto numbers = addOpener("numbers", "images/scene/select/ui6-heidian-2", {right, lower}, [=, this] {
    createTestLevelList(*this, view(), [=](int number) { tell(std::to_string(number)); });
  });
  numbers->face->add<engine::Text>("49", 0, 0, engine::Font::app, 72)->setColor(lib::hexColor("#243063"));

  const auto counts = addLine({screen.cx, screen.t + 80}, 48);
  const auto count = [counts] {
    const auto& living = engine::run().living;
    counts->setText(std::to_string(living.objects) + " objects, " + std::to_string(living.listeners) + " listeners, " +
                    lib::getMemoryUsage());
  };
  // The interval fires for the first time after 500 ms; this call fills the line until then.
  count();
  timerMgr.setInterval(500, count);
  app::Loading::destroy();
}

std::shared_ptr<engine::Text> PopupsScene::addLine(engine::Point at, double size) {
  const auto line = view().add<engine::Text>("", at.x, at.y, engine::Font::app, size);
  line->setColor(lib::hexColor("#8A4B2A"));
  return line;
}

// The opener's name serves three times: to find the button, as its caption 250 units below, and as
// a hint to the reader. The button is returned so that the caller can add to its face, as is done
// for "numbers".
std::shared_ptr<lib::ImageButton> PopupsScene::addOpener(const std::string& name, const std::string& picture,
                                                         engine::Point at, const std::function<void()>& open) {
  const auto button =
      lib::ui::newButton({.image = "assets/" + picture + ".png", .onEvent = tapThen(*this, [open](auto&) { open(); })});
  button->name = name;
  button->setPosition(at);
  view().insert(button);
  addLine(at + engine::Point{0, 250}, 72)->setText(name);
  return button;
}

}  // namespace scenes
