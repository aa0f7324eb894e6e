// Every course can be won by a child whose fingers are not quite sure.

#include <fstream>
#include <nlohmann/json.hpp>

#include "app/screens/result/scene_draw_complete.hpp"
#include "editor_fixture.hpp"

namespace app {
namespace {

/// The tests are listed before there is an app, so this reads the table of courses by itself.
std::vector<std::string> courseKeys() {
  const auto table = engine::Json::parse(std::ifstream("assets/course_info.json"), nullptr, false);
  std::vector<std::string> keys;
  for (const auto& course : table.items()) keys.push_back(course.key());
  return keys;
}

class EveryCourseTest : public EditorFixture, public testing::WithParamInterface<std::string> {
 protected:
  explicit EveryCourseTest(engine::RunOptions options = tablet()) : EditorFixture(seeded(std::move(options))) {
    run.scenes->add(SceneInfo::draw_complete().name, [] { return std::make_unique<SceneDrawComplete>(); });
  }

  /// Each course gets other extra parts in its lists.
  static engine::RunOptions seeded(engine::RunOptions options) {
    options.seed = std::stoi(GetParam());
    return options;
  }

  void expectFiveStars() {
    child.waitingFrame = 100;
    child.copy(openCourse(GetParam()), 40);
    child.confirm();
    child.wait(3500);
    EXPECT_EQ(dynamic_cast<SceneDrawComplete&>(*run.scenes->current()).info.score, 100);
    for (const char star : {'1', '2', '3', '4', '5'}) EXPECT_TRUE(shown(std::string("stars") + star + "/full")) << star;
  }
};

struct EveryCoursePhoneTest : EveryCourseTest {
  EveryCoursePhoneTest() : EveryCourseTest(phone()) {}
};

TEST_P(EveryCourseTest, ASloppyCopyGetsFiveStars) { expectFiveStars(); }
TEST_P(EveryCoursePhoneTest, ASloppyCopyGetsFiveStars) { expectFiveStars(); }

const auto courseName = [](const auto& course) { return "course" + course.param; };
INSTANTIATE_TEST_SUITE_P(All, EveryCourseTest, testing::ValuesIn(courseKeys()), courseName);
// The frog has a wide head, the rabbit long ears, the strawberry three pieces of hair and the wizard the most parts.
INSTANTIATE_TEST_SUITE_P(Some, EveryCoursePhoneTest, testing::Values("4", "28", "42", "48"), courseName);

}  // namespace
}  // namespace app
