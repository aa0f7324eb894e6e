#include "app/screens/editor/scene_draw.hpp"

#include <algorithm>

#include "app/screens/editor/editor_sounds.hpp"
#include "app/screens/loading.hpp"
#include "app/screens/overlays.hpp"
#include "engine/run.hpp"
#include "lib/files/data.hpp"

namespace app {
namespace {

/// An edit again replaces the child's work. The sample of a course stays as it is, and becomes a new work.
Work workFor(const SceneData& data) {
  const bool isSaved = data.mode == SceneData::Mode::reedit && data.source.directory == engine::Directory::documents;
  return isSaved ? Work::at(data.source) : Work::fresh();
}

}  // namespace

SceneDraw::Visit::Visit(SceneDraw& scene)
    : customPage(scene, scene.view(), scene.info.sceneData), work(workFor(scene.info.sceneData)) {}

void SceneDraw::onCreate() {
  sndMgr = std::make_unique<EditorSounds>();
  sndMgr->fadeCommonBg();
  Visit& visit = visit_.emplace(*this);
  visit.customPage.onFinish = [this] { go(); };
  visit.customPage.onHomeBack = [this] { back(); };
  visit.systemEvents = engine::run().events.listen<engine::SystemEvent>([this](engine::SystemEvent event) {
    // The app may never come back from either.
    if (event == engine::SystemEvent::suspend || event == engine::SystemEvent::exit) saveIfPending();
  });
  timerMgr.setTimeout(100, [this] { openCurtain(); });
}

void SceneDraw::onDestroy() {
  visit_.reset();
  sndMgr = std::make_unique<lib::SoundManager>();
}

void SceneDraw::openCurtain() {
  Loading::destroy(guard([] {
    if (const auto& snow = overlays().noise) snow->pause();
  }));
}

void SceneDraw::go() {
  if (Loading::stands()) return;
  visit_->save = Visit::Save::pending;
  Loading::start(guard([this] {
    saveIfPending();
    if (visit_->save == Visit::Save::done)
      gotoScene(SceneInfo::draw_complete(info.pageNo, visit_->work.source(), visit_->score));
    else
      openCurtain();
  }));
}

void SceneDraw::back() {
  Loading::start([pageNo = info.pageNo] { gotoScene(getGameBackScene(pageNo)); });
}

void SceneDraw::saveIfPending() {
  if (visit_->save != Visit::Save::pending) return;
  bool saved = false;
  if (!engine::protect([&] { saved = saveToFile(); })) lib::Data::alertNoStorage();
  visit_->save = saved ? Visit::Save::done : Visit::Save::failed;
}

bool SceneDraw::saveToFile() {
  Visit& visit = *visit_;
  if (!std::exchange(visit.counted, true)) Works::countBuild();
  engine::Group& character = visit.customPage.finishedCharacter();
  visit.score = visit.customPage.calculateScore();
  const bool wasListed = std::ranges::count(Works::list(), visit.work.name, &Work::name) > 0;
  if (!Works::save(visit.work, character)) return false;
  if (wasListed) {
    // The work has become the newest, so it now stands on the gallery's first page.
    info.pageNo = 1;
    sceneVariables().galleryPageNo = 1;
  }
  return true;
}

}  // namespace app
