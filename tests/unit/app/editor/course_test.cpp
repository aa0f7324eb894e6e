#include "editor_fixture.hpp"

namespace app {
namespace {

using EditorCourseTest = EditorFixture;

TEST_F(EditorCourseTest, ASloppyCopyOfTheModelGetsTheFullScore) {
  child.copy(openCourse("3"), 40);
  EXPECT_EQ(finish().score, 100);
}

}  // namespace
}  // namespace app
