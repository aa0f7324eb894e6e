// What the pixels of each screen cost, which is what a cheap tablet feels.

#include <GLES3/gl3.h>

#include <algorithm>

#include "app/screens/editor/decorator.hpp"
#include "app_bench.hpp"
#include "config/start.hpp"
#include "engine/graphics/renderer.hpp"
#include "engine/graphics/texture.hpp"

namespace {

using app::SceneInfo;

/// The app with a gallery page full of works.
struct ScreensBench {
  ScreensBench() {
    child.waitingFrame = 200;
    config::startWith(SceneInfo::select().name);
    bench::saveSampleWorks({"1", "2", "3", "4", "5", "6"});
  }

  /// Goes to a scene and lets its opening pass.
  void open(const SceneInfo& scene) {
    app::gotoScene(scene);
    child.wait(6000);
  }

  /// Shows one opaque picture in place of all that is on the stage, for as long as the work takes.
  void withPlainPicture(const bench::Work& work) {
    std::vector<std::shared_ptr<engine::DisplayObject>> hidden;
    std::ranges::copy_if(run.stage->children(), std::back_inserter(hidden), &engine::DisplayObject::visible);
    for (const auto& object : hidden) object->setVisible(false);
    const auto picture = run.stage->add<engine::Image>(plainPicture);
    picture->setPosition(768, 1024);
    work();
    picture->remove();
    for (const auto& object : hidden) object->setVisible(true);
  }

  /// Returns the present screen's ratio. The two kinds of frames take turns, so that other work on the machine slows
  /// both alike.
  double fillRatio() {
    std::vector<double> screenTimes, plainTimes;
    const auto measure = [](std::vector<double>& times, const bench::Work& frame) {
      for (int i = 0; i < 10; ++i) times.push_back(bench::wholeTime(frame, CLOCK_PROCESS_CPUTIME_ID));
    };
    const auto onlyDraw = [this] {
      run.renderer->prepareStage(*run.stage, run.screen, run.viewport, 0);
      run.renderer->drawStage();
      glFinish();
    };
    for (int turn = 0; turn < 8; ++turn) {
      measure(screenTimes, [this] {
        run.renderer->redraw();  // even if nothing moves
        bench::frame(run);
      });
      withPlainPicture([&] { measure(plainTimes, onlyDraw); });
    }
    return bench::median(screenTimes) / bench::median(plainTimes);
  }

  engine::Run run{bench::tablet()};
  lib::App app;
  app::Builder child{run};
  const engine::TextureRef plainPicture = run.textures->load("assets/psd/home/images/sky.jpg");
};

}  // namespace

/// Processor time of a whole frame, with all threads of the driver, as a multiple of a frame that shows one opaque
/// picture. It is that of the worst screen.
FIGURE(screen_fill_ratio, "times") {
  ScreensBench screens;
  const app::CharacterSource work = app::Works::list().front().source();
  std::vector<double> ratios;
  for (const SceneInfo& scene :
       {SceneInfo::home(), SceneInfo::gallery(), SceneInfo::game({}, work, "game1"), SceneInfo::game({}, work, "game2"),
        SceneInfo::game({}, work, "game3"), SceneInfo::draw({}, app::SceneData::reedit(work))}) {
    screens.open(scene);
    ratios.push_back(screens.fillRatio());
  }
  app::Decorator(screens.child).press("color");
  ratios.push_back(screens.fillRatio());
  return std::ranges::max(ratios);
}
