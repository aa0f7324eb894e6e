// The gallery: how soon it stands, however many works there are, and what turning its pages costs.

#include <algorithm>

#include "app/lib/scene_helper.hpp"
#include "app/model/course.hpp"
#include "app/model/works.hpp"
#include "bench.hpp"
#include "config/start.hpp"
#include "engine/files/files.hpp"
#include "engine/touch/touch.hpp"
#include "lib/app.hpp"

namespace {

/// Each work has the thumbnail of one of the courses.
struct FullGallery {
  explicit FullGallery(int works) {
    const auto courses = app::allCourses();
    auto list = engine::Json::array();
    for (int i = 0; i < works; ++i) {
      const app::Work work{"work" + std::to_string(i)};
      const app::CharacterSource sample = courses[1 + (works - i) % (courses.size() - 1)].source();
      run.files->makeDirP(work.source().folder);
      if (!run.files->copy(sample.folder + "thumb.png", sample.directory, work.thumbnail(), work.source().directory))
        throw engine::Error("Cannot copy a thumbnail");
      list.push_back({{"name", work.name}, {"uploaded", false}});
    }
    if (!run.files->write("saved.data", list.dump())) throw engine::Error("Cannot list the works");
    config::startWith(app::SceneInfo::home().name);
  }

  /// From the home screen to the first drawn frame, with the pictures of its first page.
  double timeToOpen() {
    std::vector<double> times;
    for (int i = 0; i < 9; ++i) {
      app::gotoScene(app::SceneInfo::home());
      bench::frame(run);
      times.push_back(bench::wallTime([&] {
        app::gotoScene(app::SceneInfo::gallery());
        bench::frame(run);
      }));
    }
    return bench::median(times);
  }

  engine::Run run{bench::tablet()};
  lib::App app;
};

}  // namespace

FIGURE(gallery_open_ms, "ms") { return FullGallery(500).timeToOpen(); }

/// Opening with 500 works, as a multiple of opening with 20.
FIGURE(gallery_growth, "times") {
  const double withFew = FullGallery(20).timeToOpen();
  return FullGallery(500).timeToOpen() / withFew;
}

/// Ten pages are turned, one right after the other.
FIGURE(gallery_worst_ms, "ms") {
  FullGallery gallery(500);
  app::gotoScene(app::SceneInfo::gallery());
  for (int i = 0; i < 30; ++i) bench::frame(gallery.run);
  double worst = 0;
  for (int page = 0; page < 10; ++page)
    for (int frame = 0; frame < 24; ++frame) {
      using enum engine::TouchPhase;
      if (frame <= 8)
        gallery.run.touches->finger(1, frame == 0 ? began : frame < 8 ? moved : ended, {1300 - 120.0 * frame, 700});
      worst = std::max(worst, bench::time([&] { bench::frame(gallery.run); }));
    }
  return worst;
}
