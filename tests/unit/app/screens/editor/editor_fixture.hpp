#pragma once
// The real editor in a small window, and a child who builds in it.
//
//   const auto course = openCourse("5");
//   child.copy(course, 40);
//   EXPECT_EQ(finish().score, 100);

#include "app/screens/screens.hpp"
#include "app/works/course.hpp"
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
    standIn({"blank"});
    config::startWith("blank");
    standIn(SceneInfo::home());
    standIn<DrawCompleteParams>(SceneInfo::draw_complete());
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
    const auto result = sceneParams<DrawCompleteParams>();
    child.wait(600);
    return result;
  }
  /// Leaves for a screen without anything on it.
  void leave() {
    gotoScene({"blank"});
    child.wait(100);
  }
  bool inEditor() const { return isAt(SceneInfo::draw()); }

  Builder child{run};
};

}  // namespace app
