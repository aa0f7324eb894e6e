#pragma once
// The real editor in a small window, and a child who builds in it.
//
//   const auto course = openCourse("5");
//   child.copy(course, 40);
//   EXPECT_EQ(finish().score, 100);

#include "app/lib/scene_helper.hpp"
#include "app/model/course.hpp"
#include "app/ui/status/loading.hpp"
#include "app_fixture.hpp"
#include "builder.hpp"
#include "config/start.hpp"

namespace app {

class EditorFixture : public AppFixture {
 protected:
  static engine::RunOptions tablet() { return {.windowless = true, .width = 96, .height = 128, .seed = 1}; }
  static engine::RunOptions phone() {
    return {.windowless = true, .width = 72, .height = 156, .topInset = 6, .seed = 1};
  }

  explicit EditorFixture(engine::RunOptions options = tablet()) : AppFixture(std::move(options)) {
    run.scenes->add("blank", [] { return std::make_unique<Blank<MyScene>>(); });
    config::startWith("blank");
    run.scenes->add(SceneInfo::home().name, [] { return std::make_unique<Blank<MyScene>>(); });
    run.scenes->add(SceneInfo::draw_complete().name, [] { return std::make_unique<Result>(); });
  }

  /// Enters the editor and waits until its lists stand still.
  void open(const SceneData& data = SceneData::free(), PageNo pageNo = {}) {
    gotoScene(SceneInfo::draw(pageNo, data));
    child.wait(data.mode == SceneData::Mode::reedit ? 200 : 1600);
  }
  /// Returns the course's model.
  CharacterDocument openCourse(const std::string& key) {
    const CharacterSource source = Course{key}.source();
    open(SceneData::course(source));
    return CharacterDocument::load(source).value();
  }
  /// Confirms the build, and returns what the result screen is told. Throws when that screen doesn't come.
  DrawCompleteParams finish() {
    child.confirm();
    child.wait(600);
    const auto result = dynamic_cast<Result&>(*run.scenes->current()).info;
    child.wait(600);
    return result;
  }
  /// Leaves for a screen without anything on it.
  void leave() {
    gotoScene({"blank"});
    child.wait(100);
  }
  bool inEditor() const { return run.scenes->current()->name() == SceneInfo::draw().name; }

  /// Stands in for the screens before and after the editor, which have tests of their own.
  template <class Base>
  class Blank : public Base {
    void onCreate() override { Loading::destroy(); }
  };
  using Result = Blank<SceneWith<DrawCompleteParams>>;

  Builder child{run};
};

}  // namespace app
