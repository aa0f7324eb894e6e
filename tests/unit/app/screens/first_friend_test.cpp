// The whole way of a first character, from the app's first start and by fingers alone.

#include "app/screens/editor/builder.hpp"
#include "app/works/course.hpp"
#include "app/works/works.hpp"
#include "app_fixture.hpp"
#include "config/start.hpp"
#include "engine/files/files.hpp"

namespace app {
namespace {

using FirstFriendTest = AppFixture;

TEST_F(FirstFriendTest, IsBuiltDancesAndIsFoundAgain) {
  Builder child(run);
  const auto choose = [&](const std::string& path) {
    child.tap(child.find(path).contentBounds().centre());
    child.wait(3000);
  };
  config::start();
  child.wait(2000);

  const Course course = allCourses().at(1);
  choose("moon");
  choose("course-" + course.key);
  child.copy(CharacterDocument::load(course.source()).value(), 0);
  child.confirm();
  child.wait(4000);
  EXPECT_TRUE(shown("stars5/full"));
  const Work work = Works::list().at(0);
  choose("back");
  EXPECT_TRUE(shown("add")) << "the free build is open now";
  choose("back");
  EXPECT_TRUE(std::ranges::any_of(std::array{"thumb1", "thumb2", "thumb3", "thumb4", "thumb5"}, [&](const char* place) {
    return static_cast<engine::Group&>(child.find(place)).find(work.source().folder) != nullptr;
  }));

  const std::string card = "work-" + work.name;
  choose("btn-gallery");
  choose(card);
  choose("entry/edit");
  child.goToBody();
  child.confirm();
  child.wait(2500);
  EXPECT_FALSE(shown("stars1"));
  choose("back");
  ASSERT_EQ(Works::list().size(), 1);
  EXPECT_TRUE(shown(card + "/thumbnail"));

  choose("photoSwitch");
  choose(card + "/camera");
  EXPECT_EQ(run.files->list(".pictures").size(), 1);
  choose("photoSwitch");
  choose("deleteSwitch");
  choose(card + "/delete");
  EXPECT_FALSE(shown("btn-gallery"));

  choose("moon");
  choose("course-custom");
  EXPECT_TRUE(shown("roleGroup") && !shown("referencePicture"));
}

}  // namespace
}  // namespace app
