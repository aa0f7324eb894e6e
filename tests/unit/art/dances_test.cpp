#include <gtest/gtest.h>

#include <fstream>

#include "engine/skeleton/skeleton.hpp"

namespace dances_test {

using namespace engine::skeleton;

bool stands(const Skeleton& skeleton) {
  for (const Bone& bone : skeleton.bones()) {
    const Pose change = bone.pose - bone.setup;
    for (const double value : {change.x, change.y, std::remainder(change.rotation, 360), change.scaleX, change.scaleY})
      if (std::abs(value) > 1e-6) return false;
  }
  return true;
}

/// Reads a character template, such as "play/export/skeleton.json".
ReadResult readTemplate(const std::string& file) {
  std::ifstream in("assets/spine/shape/roles1/" + file);
  return parseSkeleton(std::string(std::istreambuf_iterator<char>(in), {}));
}

// Dance moves are cut together without a fade, so each must begin and end standing still.
TEST(Dances, FitTogetherWithoutAJump) {
  std::vector<std::string> moves{"default",   "leftturn1", "rightturn1", "greeting",
                                 "greeting1", "greeting2", "home1",      "home2"};
  for (const char* way : {"up", "down", "left", "right", "leftup", "leftdown", "rightup", "rightdown"})
    for (const char* number : {"1", "2", "3"}) moves.push_back(std::string(way) + number);

  for (const char* file : {"skeleton.json", "skeleton-nobody.json"}) {
    const auto read = readTemplate(std::string("template/export/") + file);
    ASSERT_TRUE(read) << read.error.substr(0, 100);
    Skeleton skeleton(read.data);
    AnimationState state(read.data);
    for (const std::string& move : moves) {
      const double length = state.set(0, move).animationEnd;
      state.apply(skeleton);
      EXPECT_TRUE(stands(skeleton)) << file << ": " << move << " begins with a jump";
      state.update(length / 2.2);
      state.apply(skeleton);
      EXPECT_FALSE(stands(skeleton)) << file << ": " << move << " does nothing";
      state.update(length);
      state.apply(skeleton);
      EXPECT_TRUE(stands(skeleton)) << file << ": " << move << " ends with a jump";
    }
    // What the hide games and the end cards ask for besides; the thrower waits for its event.
    for (const char* name : {"scare", "scare2", "defaultmi", "show1", "hit1", "hit2"})
      EXPECT_TRUE(read.data->findAnimation(name)) << name;
    const auto thrown = read.data->findAnimation("throw1");
    ASSERT_TRUE(thrown && thrown->events.size() == 1);
    EXPECT_EQ(thrown->events[0].name, "shot");
  }
}

// What friends do with the things of the play page, and in their moods.
TEST(Dances, IncludeAllThatFriendsDoOnThePlayPage) {
  constexpr const char* trigger_buttons[] = {"laugh",      "cry",       "phone",     "hip",
                                             "chuikouqin", "chuishudi", "liwuhappy", "liwuhappy2",
                                             "liwuxia",    "liwuxia2",  "chi2"};
  const auto read = readTemplate("play/export/skeleton.json");
  ASSERT_TRUE(read) << read.error.substr(0, 100);
  for (const char* name : trigger_buttons) EXPECT_TRUE(read.data->findAnimation(name)) << name;
}

}  // namespace dances_test
