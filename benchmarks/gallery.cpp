// The gallery: how soon it stands, however many works there are, and what turning its pages costs.

#include "app/works/course.hpp"
#include "app_bench.hpp"
#include "config/start.hpp"
#include "engine/files/files.hpp"

namespace {

/// The app with so many saved works. Each has only a thumbnail, that of one of the courses.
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

  /// Returns the time from the home screen to the first drawn frame, with the pictures of the first page.
  double timeToOpen() {
    return bench::openingTime(app::SceneInfo::gallery(), 9, [this] {
      app::gotoScene(app::SceneInfo::home());
      bench::frame(run);
    });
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

/// The longest frame while ten pages are turned, one right after the other.
FIGURE(gallery_worst_ms, "ms") {
  FullGallery gallery(500);
  app::gotoScene(app::SceneInfo::gallery());
  bench::frames(gallery.run, 30);
  Finger finger(gallery.run);
  return bench::worstFrame(finger, [&] {
    for (int page = 0; page < 10; ++page) {
      bench::swipe(finger, {1300, 700}, {340, 700}, 8);
      finger.waitFrames(15);
    }
  });
}
