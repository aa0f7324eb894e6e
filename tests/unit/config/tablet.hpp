#pragma once
// The whole app on a device of its own, which can be switched off and on again, and someone who knows the way around
// it with one finger. It needs no test framework: whatever goes wrong throws, an unhandled error of the app too.
//
//   Tablet tablet(options);
//   tablet.guide().openFreeBuild();
//   tablet.restart();

#include <filesystem>
#include <optional>

#include "app/screens/editor/builder.hpp"
#include "app/screens/editor/decorator.hpp"
#include "app/screens/scene_info.hpp"
#include "app/works/course.hpp"
#include "app/works/works.hpp"
#include "child.hpp"
#include "config/start.hpp"
#include "engine/device/device.hpp"
#include "engine/device/photo_picker.hpp"
#include "engine/display/sprite.hpp"
#include "engine/files/files.hpp"
#include "engine/net/http.hpp"
#include "engine/scene/scenes.hpp"
#include "gallery_server.hpp"
#include "outside.hpp"
#include "photos.hpp"

namespace app {

/// Throws unless the condition holds.
inline void require(bool condition, const std::string& what) {
  if (!condition) throw std::runtime_error("It is not true that " + what);
}

class Guide : public Builder {
 public:
  explicit Guide(engine::Run& run) : Builder(run) { waitingFrame = 100; }

  bool at(const SceneInfo& scene) const { return engine::run().scenes->current()->name() == scene.name; }
  /// Whether it is shown, and has not slid behind the band beside a notch.
  bool canReach(const std::string& path) const {
    return shown(path) && lib::app().screen.bounds().contains(find(path).contentBounds().centre());
  }

  /// Waits until nothing keeps fingers away: no curtain, no cover, and no request that the server still owes.
  void settle() {
    wait(700);
    awaitServer();
    for (int waits = 0; shown("logo") || !whatIsStuck(engine::run()).empty(); ++waits) {
      require(waits < 100, "this goes by itself: " + whatIsStuck(engine::run()));
      wait(100);
    }
  }
  /// Taps, and waits for whatever popup or screen follows.
  void choose(const std::string& path) {
    tapOn(path);
    settle();
  }
  /// Taps a button that hides behind the tab in the top left corner.
  void chooseHidden(const std::string& path) {
    if (canReach("trigger")) choose("trigger");
    choose(path);
  }
  /// The app's clock stands still meanwhile.
  void awaitServer() {
    require(eventually([this] {
              frame(0);
              return engine::run().http->count() == 0 && !isLoading();
            }),
            "the server's answers come to an end");
  }

  // From the home screen.
  void openFreeBuild() {
    choose("moon");
    choose("add");
    wait(1000);
  }
  /// Opens a course of the page that the list shows, and returns its model.
  CharacterDocument openCourse() {
    choose("moon");
    const auto courses = allCourses();
    const auto course =
        std::ranges::find_if(courses, [&](const Course& c) { return !c.isFree() && shown("course-" + c.key); });
    require(course != courses.end(), "the list shows a course");
    choose("course-" + course->key);
    wait(1000);
    return CharacterDocument::load(course->source()).value();
  }

  // In the editor.
  /// Goes from the head's step to the next one, and adds what every face needs.
  void addEyesAndMouth() {
    nextStep();
    place({PartType::eye, "eye/1_l"}, onFace({-180, 0}));
    place({PartType::eye, "eye/1_r"}, onFace({180, 0}));
    place({PartType::mouth, "mouth/1"}, onFace({0, 250}));
  }
  void addBody() { place({PartType::body, drawConfig().getDefaultRole(), "body"}, underHead()); }
  Point underHead() const { return {head()->contentBounds().centre().x, head()->contentBounds().yMax + 150}; }
  /// Confirms the build, and waits until the result screen offers its buttons.
  void save() {
    confirm();
    settle();
    require(at(SceneInfo::draw_complete()), "a confirmed build leads to the result screen");
    wait(2500);
  }

 private:
  /// Whether the wheel turns that stands for a request or for the unpacking of its answer.
  bool isLoading() const { return dynamic_cast<engine::Sprite*>(shown("indicator")) != nullptr; }
};

class Tablet {
 public:
  /// Starts the app for the first time, and returns at the home screen. The server has a few works.
  explicit Tablet(engine::RunOptions options) : options_(std::move(options)) {
    options_.documents = (folder_.path / "documents").string();
    std::filesystem::create_directory(options_.documents);
    writeJpeg(photo(), fourColours(1200, 900));
    restart();
    gallery.addSamples(run().files->path("assets/course", engine::Directory::resource), 14);
  }

  /// Ends the app as the system does, starts it again, and returns at the home screen.
  void restart() {
    if (on_) {
      run().quit();
      run().frame();
      checkForErrors();
    }
    on_.emplace(options_);
    on_->app.config.network.baseURL = server.url();
    run().events.listen<engine::UnhandledError>([this](auto& error) { errors_ += error.message + "\n" + error.stack; });
    guide().frame = [this](double milliseconds) {
      run().frame(milliseconds);
      checkForErrors();
    };
    config::start();
    guide().settle();
  }
  void checkForErrors() const {
    if (!errors_.empty()) throw std::runtime_error("Unhandled error: " + errors_);
  }

  engine::Run& run() { return on_->run; }
  Guide& guide() { return on_->guide; }
  /// The path of a photo for the picker.
  std::string photo() const { return (folder_.path / "photo.jpg").string(); }

  StandInServer server;
  GalleryServer gallery{server};

 private:
  struct Folder {
    Folder() {
      std::string name = (std::filesystem::temp_directory_path() / "paper-friends-XXXXXX").string();
      require(mkdtemp(name.data()), "a folder can be made");
      path = name;
    }
    ~Folder() { std::filesystem::remove_all(path); }
    std::filesystem::path path;
  };
  struct SwitchedOn {
    explicit SwitchedOn(const engine::RunOptions& options) : run(options) {}
    engine::Run run;
    lib::App app;
    Guide guide{run};
  };

  Folder folder_;
  engine::RunOptions options_;
  std::string errors_;
  std::optional<SwitchedOn> on_;
};

}  // namespace app
