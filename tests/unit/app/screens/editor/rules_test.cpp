// The editor's functions on values: where parts may stay, what a course offers, and its score.

#include <gmock/gmock.h>

#include "app/screens/editor/course_score.hpp"
#include "app/screens/editor/picker_config.hpp"
#include "app/screens/editor/placement_rules.hpp"
#include "lib/math/geometry.hpp"

namespace app {
namespace {

using engine::Point;
using enum PartType;

TEST(EditorRules, HairAndHornsMayOnlyTouchFromAboveBeardsFromBelowAndTheRestNeedsItsMiddleOnTheHead) {
  const Ground head[] = {{{0, 0}, 800, [](Point point) { return lib::length(point) <= 400; }}};
  const struct {
    PartType type;
    Point origin;
    bool stays;
  } cases[] = {
      {eye, {390, 0}, true},    {eye, {0, -410}, false},   {glasses, {0, -410}, false}, {hair, {0, -490}, true},
      {hair, {0, -500}, false}, {hair, {480, 0}, true},    {hair, {495, 0}, false},     {hair, {480, 1}, false},
      {hair, {0, 410}, false},  {hair, {0, 390}, true},    {horn, {495, 0}, true},      {horn, {-370, -370}, true},
      {beard, {0, 490}, true},  {beard, {0, -410}, false}, {beard, {0, -390}, true},    {hat, {0, -465}, true},
      {hat, {0, -475}, false},  {hat, {465, 1}, false},    {ear, {470, 280}, false},    {ear, {350, 270}, true},
      {ear, {350, 290}, false},
  };
  for (const auto& [type, origin, stays] : cases)
    EXPECT_EQ(checkRegion(type, origin, {200, 200}, head), stays)
        << traits(type).name << " at " << origin.x << ", " << origin.y;
}

TEST(EditorRules, TheWorkRegionTakesWhatIsOnItsEdgeAndPushesItIn) {
  const engine::Bounds region{0, 0, 1000, 800};
  EXPECT_TRUE(checkWorkRegion(face, {500, 800}, region));
  EXPECT_FALSE(checkWorkRegion(face, {500, 800.5}, region));
  EXPECT_TRUE(checkWorkRegion(leg, {500, 801}, region));
  EXPECT_FALSE(checkWorkRegion(leg, {500, 801.5}, region));

  EXPECT_EQ(pushIntoRegion({10, 10, 990, 790}, region), Point());
  EXPECT_EQ(pushIntoRegion({-30, 700, 70, 850}, region), Point(30, -50));
  EXPECT_EQ(pushIntoRegion({950, -20, 1040, 900}, region), Point(-40, 20));
  EXPECT_EQ(pushIntoRegion({50, 0, 1250, 900}, region), Point(-50, 0));
  EXPECT_EQ(pushIntoRegion({0, 0, 1200, 900}, region), Point()) << "a large part stays at the edges that it has met";
}

TEST(EditorExtras, AddWholePairsOnceAndSortThemByNumber) {
  const std::vector<std::string> all{"1_l", "1_r", "2_l", "2_r", "10_l", "10_r", "7"};
  for (unsigned seed = 0; seed < 30; ++seed) {
    std::mt19937_64 random(seed);
    const auto names = withExtras({"10_r"}, all, 2, ExtrasOrder::byNumber, random);
    std::vector<std::string> inOrder{"1_l", "1_r", "2_l", "2_r", "7", "10_l", "10_r"};
    std::erase_if(inOrder, [&](auto& name) { return std::ranges::count(names, name) == 0; });
    EXPECT_EQ(names, inOrder);
    EXPECT_THAT(names, testing::Contains("10_r"));
    EXPECT_EQ(std::ranges::count(names, "1_l"), std::ranges::count(names, "1_r"));
    EXPECT_EQ(std::ranges::count_if(names, [](auto& name) { return !name.ends_with("_r"); }), 2);
  }
}

TEST(EditorExtras, ATypeWithTooFewNamesOffersAllInTheirOwnOrder) {
  std::mt19937_64 random(1);
  const std::vector<std::string> few{"3", "1", "2"}, pairs{"2_l", "2_r", "1_l", "1_r"};
  EXPECT_EQ(withExtras({"1"}, few, 3, ExtrasOrder::shuffled, random), few);
  EXPECT_EQ(withExtras({}, pairs, 3, ExtrasOrder::byNumber, random), pairs);
}

TEST(EditorScore, ChargesForWrongPlacesWrongSizesMissingAndSurplusParts) {
  using Parts = decltype(CharacterInformation::transforms);
  const Parts model{{"face", {{{0, -300}}}}, {"eye", {{{-100, -300}}, {{100, -300}}}}, {"body", {{}}}, {"leg", {{}}}};
  const auto with = [&](Parts changes) {
    changes.merge(Parts(model));
    return changes;
  };
  const struct {
    const char* what;
    Parts build;
    double score;
  } cases[] = {
      {"the same", model, 100},
      {"equal parts swapped", with({{"eye", {{{100, -300}}, {{-100, -300}}}}}), 100},
      {"just near enough", with({{"leg", {{{128, 0}, 1.14}}}}), 100},
      {"a little off", with({{"leg", {{{129, 0}}}}}), 95},
      {"a little off and a little large", with({{"leg", {{{192, 0}, 1.2}}}}), 95},
      {"far off", with({{"leg", {{{193, 0}}}}}), 90},
      {"much too small", with({{"leg", {{{}, 0.6}}}}), 90},
      {"one missing", with({{"leg", {}}}), 80},
      {"a wrong one in its place", with({{"leg", {}}, {"hand", {{}}}}), 80},
      {"two too many", with({{"hand", {{}, {}}}}), 80},
      {"nothing right", {{"hand", std::vector<CharacterInformation::Entry>(9)}}, 0},
  };
  for (const auto& [what, build, score] : cases) EXPECT_DOUBLE_EQ(debugScore({model}, {build}), score) << what;
  EXPECT_DOUBLE_EQ(debugScore({model}, {with({{"leg", {{{}, 0.88}}}})}, olderScore), 95);
  EXPECT_DOUBLE_EQ(debugScore({model}, {with({{"leg", {{{}, 0.74}}}})}, olderScore), 90);
  EXPECT_EQ(debugScore({model}, {}, olderScore), 20);
  EXPECT_EQ(debugScore({}, {}), 100);
  EXPECT_EQ(debugScore({}, {model}), 0);
}

}  // namespace
}  // namespace app
