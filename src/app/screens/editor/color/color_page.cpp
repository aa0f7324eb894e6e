/*
 * Runs the colouring mode as a state machine over two pickers and the colorist that works on the
 * character's parts. Opening slides in the tabs, the current picker and the close button and
 * centres the character in the free space; closing reverses this. The colour picker and the
 * colorist share one brush object, so pen choices need no event.
 */
#include "app/screens/editor/color/color_page.hpp"

#include <utility>

#include "app/screens/editor/page_button.hpp"
#include "lib/app.hpp"
#include "lib/graphics/images.hpp"

namespace app {
namespace color_page {

constexpr double swapOutTime = 150;
constexpr double currentTabDrop = 16;  // how much lower the current tab hangs

/// Returns the box on the screen of the parts that are in sight; the torso is hidden while the face is built.
engine::Bounds visibleBounds(const engine::Group& role) {
  engine::Bounds box;
  for (const auto& part : role.children())
    if (part->visible() && part->alpha() > 0) box.add(part->contentBounds());
  return box;
}

}  // namespace color_page

// Hiding is accepted only when ready, so the close button does nothing during a swap, whereas a
// further tab change is allowed then.
ColorPage::ColorPage(lib::Context& ctx, std::shared_ptr<engine::Group> role)
    : ctx_(ctx),
      role_(std::move(role)),
      colorist_(ctx, role_),
      fsm_(State::daemon, {{Event::show, {State::daemon}, State::ready, [this] { onShow(); }},
                           {Event::hide, {State::ready}, State::daemon, [this] { onHide(); }},
                           {Event::changeTab, {State::ready, State::transition}, State::transition},
                           {Event::transComplete, {State::transition}, State::ready}}) {
  const auto& screen = lib::app().screen;
  name = "colorPage";
  setVisible(false);
  createTabs();
  createPickers();
  closeButton_ = createButton(ctx, *this,
                              {.name = "closeButton",
                               .image = "close.png",
                               .place = {screen.r - pageButtonMargin, screen.t + pageButtonMargin},
                               .wayOut = {pageButtonWayOut, 0},
                               .onRelease = [this] { fsm_.fire(Event::hide); }});
}

engine::Point ColorPage::freeMiddle() {
  const auto& screen = lib::app().screen;
  // Only half the picker's reach is taken off: with screen edges at 0 and 1000 and a reach of 200,
  // x is (0 + 100 + 1000) / 2 = 550.
  return {(screen.l + MaterialPicker::reach / 2 + screen.r) / 2, screen.cy};
}

void ColorPage::createTabs() {
  const auto& screen = lib::app().screen;
  const auto& images = *lib::app().images;
  const std::string folder = "assets/images/scene/draw/";
  tabRow_ = add<engine::Group>();
  for (const Tab which : {Tab::material, Tab::draw}) {
    const auto tab = tabRow_->add<engine::Group>();
    tab->name = which == Tab::draw ? "draw" : "material";
    images.newImageRect(*tab, folder + "color_picker/tab_default.png");
    images.newImageRect(*tab, folder + "color_picker/tab.png")->name = "highlight";
    images.newImageRect(*tab, folder + "buttons/" + tab->name + ".png")->setY(4);
    tab->setX((tab->width() - 12) * (which == Tab::draw ? 0.5 : -0.5));
    tab->listen<engine::TouchEvent>([this, which](engine::TouchEvent& event) {
      if (event.phase == engine::TouchPhase::began) changeTab(which);
      return true;
    });
  }
  // The row reaches 20 units past the top edge, more than the 16 by which the current tab drops,
  // so no gap opens above it.
  tabRow_->setPosition(freeMiddle().x, screen.t + tabRow_->height() / 2 - 20);
  tabs_ = Sliding(ctx_, tabRow_, {0, -tabRow_->height()});
}

void ColorPage::createPickers() {
  const engine::Point wayOut{-MaterialPicker::reach, 0};
  const auto materialPicker = add<MaterialPicker>(ctx_);
  materialPicker->listen<MaterialPicker::SetMaterial>([this](auto& event) { colorist_.setMaterial(event.current); });
  // The listener was added after the picker was built, so the initial paper is handed over here.
  colorist_.setMaterial(materialPicker->getCurrent());
  papers_ = Sliding(ctx_, materialPicker, wayOut);

  colorPicker_ = add<ColorPicker>(ctx_, colorist_.brush());
  pens_ = Sliding(ctx_, colorPicker_, wayOut);
}

void ColorPage::onShow() {
  setVisible(true);
  tabs_.show();
  pickerOf(tab_).show();
  closeButton_.show();
  applyTab();

  // Shifts the origin by the distance from the box's centre to the free middle: origin 500, centre
  // 520 and middle 550 give 530. With no part in sight the character stays put.
  if (const engine::Bounds box = color_page::visibleBounds(*role_); !box.empty())
    moveRole(role_->parent()->toLocal(role_->toContent({}) + freeMiddle() - box.centre()));
}

void ColorPage::onHide() {
  colorist_.stop();
  colorPicker_->foldBrushes();
  pickerOf(tab_).hide();
  closeButton_.hide();
  tabs_.hide(Sliding::slideTime, [this] { setVisible(false); });
  moveRole(roleHome_);
  dispatch(Close{});
}

void ColorPage::moveRole(engine::Point to) {
  ctx_.transMgr.cancel(*role_);
  ctx_.transMgr.to(*role_, {.time = Sliding::slideTime, .easing = engine::Easing::outQuad, .x = to.x, .y = to.y});
}

void ColorPage::changeTab(Tab tab) {
  // The same tab must not fire: that would enter the transition, which only a finished swap
  // leaves.
  if (tab == tab_ || !fsm_.fire(Event::changeTab)) return;
  ctx_.sndMgr->tap();
  colorPicker_->foldBrushes();
  // From here `tab_` is the new tab; the callback below reads it late, so after quick taps the
  // last choice slides in.
  Sliding& leaving = pickerOf(std::exchange(tab_, tab));
  applyTab();
  leaving.hide(color_page::swapOutTime,
               [this] { pickerOf(tab_).show(Sliding::slideTime, [this] { fsm_.fire(Event::transComplete); }); });
}

void ColorPage::applyTab() {
  for (const Tab which : {Tab::material, Tab::draw}) {
    // The enum's values serve as child indexes, so they must keep the order in which the tabs were
    // added.
    auto& tab = static_cast<engine::Group&>(tabRow_->child(static_cast<int>(which)));
    tab.setY(which == tab_ ? color_page::currentTabDrop : 0);
    tab.find("highlight")->setVisible(which == tab_);
  }
  if (tab_ == Tab::draw)
    colorist_.prepareToDraw();
  else
    colorist_.prepareToMaterial();
}

}  // namespace app
