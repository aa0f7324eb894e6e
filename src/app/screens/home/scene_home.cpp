/*
 * Builds the home screen, brings it to life once nothing covers it, and leads from its buttons to
 * the other screens. onCreate() fills a Visit with the layout and the dancers, wires up the
 * buttons, and calls open() 100 ms later. open() takes away the logo or the curtain, and when that
 * is gone the snow shows, the dance begins and the corner buttons get ready to hide. The handlers
 * reach the layout through the Visit, so it has to exist before any button is added.
 */
#include "app/screens/home/scene_home.hpp"

#include "app/controls/animation.hpp"
#include "app/popups/calculater.hpp"
#include "app/screens/home/export_character.hpp"
#include "app/screens/loading.hpp"
#include "app/screens/logo.hpp"
#include "app/screens/overlays.hpp"
#include "app/works/works.hpp"
#include "engine/device/device.hpp"
#include "engine/run.hpp"
#include "lib/app.hpp"
#include "lib/graphics/images.hpp"
#include "lib/graphics/texture_cache.hpp"

namespace app {
namespace {

constexpr const char* musicOnButton = "btns1/btns/btn-music-on";
constexpr const char* musicOffButton = "btns1/btns/btn-music-off";

// The snow belongs to the overlays and not to the visit. On a later visit it is already there, and
// this returns without hiding it again.
void makeSnowfall() {
  if (overlays().noise) return;
  overlays().noise = overlays().globalContainer->add<lib::Snow>(lib::SnowSettings{.count = 150});
  overlays().noise->name = "snow";
  overlays().noise->setVisible(false);
}

/// Opens the maker's web site, or without one the page for parents that comes with the app.
void openWebSite() {
  const std::string& site = lib::app().config.appstore.url;
  auto& device = *engine::run().device;
  site.empty() ? device.openResource("assets/parents.html") : device.openUrl(site);
}

// A tap on the button opens nothing by itself: openWebSite is handed to the popup as its callback.
void askForWebSite(const engine::DisplayObject& button) {
  Calculater::createACalculater(openWebSite)->popup({.from = button.toContent({}), .scale = 0.01});
}

}  // namespace

// The dancers are placed into the layout that ui provides, so ui must stay declared before them.
// Members are built in the order of declaration and destroyed in reverse.
SceneHome::Visit::Visit(SceneHome& scene, const std::vector<CharacterSource>& works)
    : ui(scene, scene.view(), "home"),
      dancers(*ui.getLayout(), works),
      network(lib::app().config.network),
      preloadList(lib::app().images->getImagesPathByPattern(Calculater::imageFolder)) {}

SceneHome::Visit::~Visit() {
  // This body runs before the members are destroyed, so the detector is gone before triggerMgr,
  // which its callback refers to.
  lib::app().textures->clearPreload(preloadList);
  if (hiddenDetect) hiddenDetect->remove();
}

void SceneHome::onCreate() {
  setGameBackScene();
  sndMgr->startCommonBg();
  std::vector<CharacterSource> works;
  for (const Work& work : Works::list()) works.push_back(work.source());
  visit_.emplace(*this, works);
  const auto grass = visit_->ui.getChild("grass");
  grass->setSize(lib::app().screen.rw, grass->height());

  addWayTo("moon", SceneInfo::select(1));
  addGalleryButtons(!works.empty());
  addCornerButtons();
  addTestModeSwitch();
  // The mode is read once here. Switching it on later in the visit adds no button until the screen
  // is created again.
  if (lib::app().config.testMode) TestExportCharacter::addButton(view());
  makeSnowfall();
  timerMgr.setTimeout(100, [this] { open(); });
}

void SceneHome::addButton(const std::string& path, std::function<void(engine::DisplayObject&)> onRelease) {
  // The release handler holds a plain pointer, so it does not keep the button alive. The path must
  // name a child of the layout, for the pointer is followed without a check.
  visit_->ui.registerButton(
      path, [this] { sndMgr->tap(); }, [onRelease, button = visit_->ui.getChild(path).get()] { onRelease(*button); });
}

void SceneHome::addWayTo(const std::string& path, const SceneInfo& scene) {
  // The scene is captured by value, because callers pass temporaries and the tap comes much later.
  addButton(path, [this, scene](auto& button) {
    WidgetHelper::releaseAnimate(*this, button, [scene] { Loading::leaveFor(scene); });
  });
}

void SceneHome::addGalleryButtons(bool hasWorks) {
  const auto& ui = visit_->ui;
  addWayTo("btns2/btn-gallery", SceneInfo::gallery());
  addButton("btns2/btn-share", [this](auto&) { openOnlineGallery(); });
  const auto gallery = ui.getChild("btns2/btn-gallery"), play = ui.getChild("btns2/btn-play");
  const auto share = ui.getChild("btns2/btn-share");
  gallery->setVisible(hasWorks);
  play->setVisible(false);  // it only marks a place
  share->setVisible(!lib::app().config.network.offline());
  // Without works the gallery button is hidden and the share button takes its place, so that no
  // gap is left. With works it moves to the place that the invisible play button marks.
  share->setX(hasWorks ? play->x() : gallery->x());
}

void SceneHome::addCornerButtons() {
  addButton("btns1/btns/btn-website", askForWebSite);
  // Each button shows the present state and switches to the other one: the "on" button is visible
  // while the music plays, and turns it off.
  addButton(musicOnButton, [this](auto&) { switchMusic(false); });
  addButton(musicOffButton, [this](auto&) { switchMusic(true); });
  showMusicButton();

  const auto& screen = lib::app().screen;
  const auto group = visit_->ui.getChild<LayoutNode>("btns1");
  group->centering();
  group->setPosition(screen.l + 0.52 * group->width(), screen.t + 0.5 * group->height());
  const auto& tab = visit_->triggerMgr =
      WidgetHelper::addLeftTopHiddenTrigger(*this, view(), *group,
                                            {.init = group->position(),
                                             .hide = {group->x(), screen.t - 0.6 * group->height()},
                                             .imageFile = visit_->ui.getImagePath() + "down.png"});
  // The bounds are taken while the group is still in its shown place; after hiding they would lie
  // off the screen.
  const auto shownBox = lib::newTouchArea(view(), group->contentBounds());
  visit_->hiddenDetect = WidgetHelper::addScreenHiddenDetect({shownBox, tab.trigger}, [&tab] { tab.hide(); });
  // The detector stays off until hideTrigger() has put the group away for the first time.
  visit_->hiddenDetect->setHitTestable(false);
}

void SceneHome::addTestModeSwitch() {
  const auto& screen = lib::app().screen;
  const auto square = lib::newTouchArea(view(), engine::Bounds::around({screen.r - 50, screen.b - 50}, {200, 200}));
  square->listen<engine::TouchEvent>([count = 0](engine::TouchEvent& touch) mutable {
    auto& app = lib::app();
    // Only the beginning of a touch counts, not its moves or its end. The count lives in the
    // handler, so each visit starts again from 0.
    if (touch.phase == engine::TouchPhase::began && ++count >= app.config.testModeTouches) {
      app.log.debug("Test mode is open !!!");
      app.config.testMode = true;
    }
    return true;
  });
}

/// Takes away whatever covers the screen.
void SceneHome::open() {
  letMoonBreathe();
  // The answer is kept, because it decides three things that must agree: whether to paint the
  // curtain now, how long the dance waits, and which cover is removed.
  const bool first = Logo::stands();
  if (first) Loading::prepare();  // the logo stands still for a second
  const auto begin = guard([this, first] {
    lib::app().textures->preload(visit_->preloadList);  // nobody asks for the gate before that
    hideTrigger();
    overlays().noise->setVisible(true);
    timerMgr.setTimeout(first ? 0 : 1200, [this] { visit_->dancers.randomPlay(); });
  });
  first ? Logo::destroy(begin) : Loading::destroy(begin);
}

/// The breathing stops while a finger is on the moon, or the press would not show.
void SceneHome::letMoonBreathe() {
  auto& moon = *visit_->ui.getChild("moon");
  const auto breathe = [this, &moon] {
    // Cancelling may leave the moon in the middle of a breath, so each new start sets the scale
    // back first.
    moon.setScale(1);
    Animation::breath(moon, 1000, 0.05, &transMgr);
  };
  auto& button = *lib::Component::get<lib::Button>(moon);
  button.sigRegister(lib::Button::SIG_ON_PRESS, [this, &moon] { transMgr.cancel(moon); });
  button.sigRegister(lib::Button::SIG_ENSURE, breathe);
  button.sigRegister(lib::Button::SIG_CANCEL, breathe);
  breathe();
}

void SceneHome::hideTrigger() {
  timerMgr.setTimeout(5000, [this] {
    visit_->triggerMgr.hide();
    visit_->hiddenDetect->setHitTestable(true);
  });
}

void SceneHome::openOnlineGallery() {
  const auto dimmer = lib::addDimmer(view());
  // If the scene changes, the dimmer is left to cover the view until the end. The other callback
  // removes it, so that the screen can be used again.
  visit_->network.networkTest([] { gotoScene(SceneInfo::webview(), SceneTransition::forward()); },
                              [dimmer] { dimmer->remove(); });
}

void SceneHome::switchMusic(bool on) {
  // The state must be stored first, since showMusicButton() reads it from there.
  lib::app().config.music_state = on;
  showMusicButton();
  sndMgr->followMusicState();
}

void SceneHome::showMusicButton() {
  const bool on = lib::app().config.music_state;
  visit_->ui.getChild(musicOnButton)->setVisible(on);
  visit_->ui.getChild(musicOffButton)->setVisible(!on);
}

}  // namespace app
