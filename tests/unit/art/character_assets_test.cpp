// The character parts that the build puts into assets/: what the app takes for granted about them.
#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>
#include <nlohmann/json.hpp>
#include <ranges>
#include <set>
#include <sstream>

#include "engine/graphics/picture.hpp"
#include "engine/json/json.hpp"
#include "engine/skeleton/reader.hpp"

namespace character_assets_test {

using engine::Json;

std::string textOf(const std::string& path) {
  std::ostringstream text;
  text << std::ifstream(path).rdbuf();
  return text.str();
}

struct CharacterAssets : testing::Test {
  static Json load(const std::string& path) { return engine::parseJson(textOf(path)).value_or(Json::object()); }
  Json images = load("assets/image_info.json"), parts = load("assets/parts_order_config.json"),
       roles = load("assets/role_info.json"), courses = load("assets/course_info.json"),
       scales = load("assets/thumbnails/scale_info.json");

  /// Returns the number of lines in a list of art/characters that begin with these letters.
  static size_t linesOf(const std::string& list, const std::string& beginning) {
    std::istringstream lines(textOf("art/characters/" + list));
    size_t count = 0;
    for (std::string line; std::getline(lines, line);) count += line.starts_with(beginning);
    return count;
  }
  /// Returns the skeleton of a part such as "eye/1_l", or null.
  static auto skeletonOf(const std::string& part) {
    return engine::skeleton::parseSkeleton(textOf("assets/spine/shape/" + part + "/export/skeleton.json")).data;
  }

  void checkPictures(const std::string& part) {
    const std::string folder = "assets/spine/shape/" + part + "/",
                      small = "assets/spine/shape_ext/" + part + "/thumbs/";
    const auto data = skeletonOf(part);
    ASSERT_TRUE(data) << part;
    ASSERT_FALSE(data->slots.empty()) << part;
    for (size_t slot = 0; slot < data->slots.size(); slot++) {
      const std::string& name = data->slots[slot]->attachment;
      const auto attachment = data->findSkin("default")->find(int(slot), name);
      ASSERT_TRUE(attachment) << part << " " << name;
      EXPECT_EQ(images.value(folder + "images/" + name + ".png", Json()),
                Json({attachment->width, attachment->height}));
      EXPECT_TRUE(images.contains(small + name + ".png")) << part << " " << name;
    }
  }

  void checkThumbnails(const std::string& part) {
    EXPECT_TRUE(images.contains("assets/thumbnails/" + part + ".png")) << part;
    EXPECT_TRUE(images.contains("assets/thumbnails/" + part + "_large.png")) << part;
    EXPECT_TRUE(scales.contains("assets/thumbnails/" + part + "_large.png")) << part;
  }
};

TEST_F(CharacterAssets, FacePartsHaveTheirPicturesBonesAndMotions) {
  for (const char* type : {"face", "eye", "mouth", "nose", "hair", "eyebrow", "beard", "horn", "glasses"}) {
    ASSERT_FALSE(parts.value(type, Json::array()).empty()) << type;
    for (const std::string name : parts[type]) {
      if (name.ends_with("r")) {  // the app mirrors the left one
        EXPECT_TRUE(std::count(parts[type].begin(), parts[type].end(), name.substr(0, name.size() - 1) + "l")) << name;
        continue;
      }
      const std::string part = type + ("/" + name), document = "assets/spine/shape/" + part + "/export/";
      checkPictures(part);
      checkThumbnails(part);
      const auto data = skeletonOf(part);
      if (type == std::string("face")) {
        EXPECT_GE(data->slotIndex("main"), 0) << part;
        EXPECT_EQ(load(document + "psd.json")["skeleton"]["resizeRatio"], .6) << part;
      } else if (type == std::string("eye")) {
        EXPECT_GE(data->boneIndex("eye"), 0) << part;
        EXPECT_GE(data->boneIndex("eyeball"), 0) << part;
        EXPECT_TRUE(data->findAnimation("blink")) << part;
      } else if (type == std::string("mouth")) {
        EXPECT_TRUE(data->findAnimation("greeting")) << part;
      }
    }
  }
}

// Parts that a child cuts out are shrunk into these boxes, so drawn ones must not dwarf them.
TEST_F(CharacterAssets, PartsFitTheirBoxesAndPickerCells) {
  const std::map<std::string, std::pair<int, int>> boxes{
      {"face", {1080, 994}}, {"eye", {266, 277}},  {"mouth", {474, 430}},
      {"nose", {156, 222}},  {"hair", {852, 887}}, {"eyebrow", {333, 178}},
      {"beard", {550, 501}}, {"horn", {898, 900}}, {"glasses", {487, 183}}};
  for (const auto& [type, box] : boxes)
    for (const std::string name : parts[type]) {
      if (name.ends_with("r")) continue;
      const std::string thumbnail = "assets/thumbnails/" + type + "/" + name;
      const Json large = images[thumbnail + "_large.png"], cell = images[thumbnail + ".png"];
      const double scale = scales[thumbnail + "_large.png"], border = 6;  // clear pixels around the paper
      EXPECT_LE((large[0].get<int>() - border) / scale, box.first) << thumbnail;
      EXPECT_LE((large[1].get<int>() - border) / scale, box.second) << thumbnail;
      EXPECT_TRUE(cell[1] <= 290 && (type == "face" || cell[0] <= 200)) << thumbnail << cell;
    }
  for (const std::string role : roles)
    for (const char* limb : {"body", "handL", "handR", "legL", "legR"}) {
      const Json cell = images["assets/thumbnails/roles1/" + role + "/" + limb + ".png"];
      EXPECT_TRUE(cell[0] <= 200 && cell[1] <= 220) << role << limb << cell;
    }
}

TEST_F(CharacterAssets, RolesCanBeTakenApart) {
  ASSERT_EQ(roles.size(), linesOf("roles.list", "role "));
  EXPECT_EQ(roles[0], "princess");
  for (const std::string role : roles) {
    checkPictures("roles1/" + role);
    const auto data = skeletonOf("roles1/" + role);
    const std::map<std::string, std::string> parents{
        {"body", "root"}, {"handL", "body"}, {"handR", "body"}, {"legL", "root"}, {"legR", "root"}};
    for (const auto& [bone, parent] : parents) {
      ASSERT_GE(data->boneIndex(bone), 0) << role << " " << bone;
      EXPECT_EQ(data->bones[data->bones[data->boneIndex(bone)]->parent]->name, parent) << role;
      EXPECT_GE(data->slotIndex(bone), 0) << role << " " << bone;
      checkThumbnails("roles1/" + role + "/" + bone);
    }
    EXPECT_TRUE(data->animations.empty()) << role;
  }
}

TEST_F(CharacterAssets, CoursesAreBuiltFromListedParts) {
  ASSERT_EQ(courses.size(), linesOf("courses.list", "course "));
  std::set<std::string> pictures;
  std::map<int, size_t> faceParts;  // by id, the order in which they are offered
  auto listed = [&](const std::string& part) {
    const Json& names = part.starts_with("roles1/") ? roles : parts[part.substr(0, part.find('/'))];
    return std::count(names.begin(), names.end(), part.substr(part.find('/') + 1)) == 1;
  };
  for (const auto& [key, course] : courses.items()) {
    const std::string folder = "assets/course/" + key + "/";
    const Json document = load(folder + "data.json");
    ASSERT_EQ(document["info"].size(), 6u) << key;  // two legs, two hands, the body and the head on top
    for (const Json& element : document["info"]) EXPECT_TRUE(listed(element["spine"])) << key << element["spine"];
    for (const Json& member : document["info"][5]["children"])
      EXPECT_TRUE(listed(member["spine"])) << key << member["spine"];
    faceParts[course["id"]] = document["info"][5]["children"].size();
    ASSERT_TRUE(images.contains(folder + "thumb.png")) << key;
    EXPECT_LE(images[folder + "thumb.png"][1], 1024) << key;
    EXPECT_TRUE(pictures.insert(textOf(folder + "thumb.png")).second) << key << " looks like another";
  }
  EXPECT_TRUE(std::ranges::is_sorted(faceParts | std::views::values)) << "an easy course comes after a harder one";
}

TEST_F(CharacterAssets, EveryLimbHasPaperAtItsJoint) {
  for (const std::string role : roles) {
    const std::string folder = "assets/spine/shape/roles1/" + role;
    const auto data = skeletonOf("roles1/" + role);
    std::set<std::string> held;
    for (size_t slot = 0; slot < data->slots.size(); slot++) {
      const auto piece = data->findSkin("default")->find(int(slot), data->slots[slot]->attachment);
      const auto picture = engine::readPicture(folder + "/images/" + piece->name + ".png").value();
      const int x = picture.width / 2. - piece->x, y = picture.height / 2. + piece->y;
      if (x >= 0 && y >= 0 && x < picture.width && y < picture.height &&
          picture.pixels[(y * picture.width + x) * 4 + 3])
        held.insert(data->bones[data->slots[slot]->bone]->name);
    }
    for (const char* limb : {"handL", "handR", "legL", "legR"}) EXPECT_TRUE(held.contains(limb)) << role << " " << limb;
  }
}

}  // namespace character_assets_test
