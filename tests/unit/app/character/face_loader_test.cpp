#include "app/character/face_loader.hpp"

#include "app/character/spine_container_object.hpp"
#include "character_fixture.hpp"

namespace app {
namespace {

struct FaceLoaderTest : CharacterFixture {
  static Json member(const std::string& name, Point place, bool local) {
    return {{"jsonFilename", name}, {"transform", {{"position", {place.x, place.y}}, {"localSpace", local}}}};
  }
  void write(const Json& document) { ASSERT_TRUE(run.files->write(file, document.dump())); }
  static std::vector<std::string> namesOf(CharacterPart& face) {
    std::vector<std::string> names;
    face.members()->eachMember([&](CharacterPart& member) { names.push_back(member.spineName); });
    return names;
  }
  static engine::Point middleOf(const engine::DisplayObject& object) { return object.contentBounds().centre(); }

  const std::string file = work.folder + "data.json";
};

TEST_F(FaceLoaderTest, AFaceIsBuiltWithItsMembersInTheirPlaces) {
  write({{"scene", "face_5"},
         {"layout", Json::array({{{"parts",
                                   {{"main",
                                     {{"eye", {member("eye/3_l", {-180, 60}, true)}},
                                      {"eyebrow", {member("eyebrow/3_r", {968, 774}, false)}},
                                      {"mouth", {member("../../secret", {0, 200}, true), {{"jsonFilename", 7}}}},
                                      {"face", {member("face/1", {}, true)}}}}}}}})}});
  const Point place{768, 874};
  const auto face = FaceLoader::load(file, engine::Directory::documents, {}, place);
  ASSERT_TRUE(face);
  run.stage->insert(face);
  EXPECT_EQ(face->spineName, "face/5");
  EXPECT_NEAR(middleOf(*face->originMain()).x, place.x, 1);
  EXPECT_NEAR(middleOf(*face->originMain()).y, place.y, 1);
  ASSERT_EQ(namesOf(*face), (std::vector<std::string>{"eye/3_l", "eyebrow/3_r"}));
  const auto eye = face->members()->getMembersByKey(PartType::eye)[0]->toContent({});
  EXPECT_NEAR(eye.x, place.x - 180, 1);
  EXPECT_NEAR(eye.y, place.y + 60, 1);
  const auto brow = face->members()->getMembersByKey(PartType::eyebrow)[0]->toContent({});
  EXPECT_NEAR(brow.x, 968, 1) << "without localSpace a place is one on the screen";
  EXPECT_NEAR(brow.y, 774, 1);
}

TEST_F(FaceLoaderTest, APaintingBesideTheDocumentCoversTheFace) {
  write({{"layout", Json::array({{{"jsonFilename", "face/5"}}})}});
  const auto redness = [&] {
    const auto face = FaceLoader::load(file, engine::Directory::documents);
    run.stage->insert(face);
    face->setPosition(768, 1024);
    run.frame();
    const engine::Picture picture = pictureOf(*face);
    face->remove();
    double red = 0;
    for (size_t i = 0; i + 3 < picture.pixels.size(); i += 4) red += picture.pixels[i] - picture.pixels[i + 2];
    return red;
  };
  const double plain = redness();
  engine::Picture paint{64, 64, std::vector<unsigned char>(64 * 64 * 4)};
  for (size_t i = 0; i < paint.pixels.size(); i += 4) paint.pixels[i] = paint.pixels[i + 3] = 255;
  ASSERT_TRUE(engine::writePng(run.files->path(work.folder + "paint.png", engine::Directory::documents), paint));
  EXPECT_GT(redness(), 1.5 * plain);
}

TEST_F(FaceLoaderTest, ADamagedDocumentHoldsNoFace) {
  EXPECT_FALSE(FaceLoader::load(file, engine::Directory::documents));
  EXPECT_FALSE(FaceLayout::load(file, engine::Directory::documents));
  for (const char* text : {"{", "7", "[]", "{}", R"({"scene": 5, "layout": 3})",
                           R"({"layout": [{"parts": {"main": 1}}]})", R"({"layout": {"0": {"jsonFilename": {}}}})"}) {
    ASSERT_TRUE(run.files->write(file, text));
    EXPECT_FALSE(FaceLoader::load(file, engine::Directory::documents)) << text;
  }
}

TEST_F(FaceLoaderTest, ALayoutMeasuresItsHiddenElementsFromTheFace) {
  const auto element = [](const char* type, const char* name, double x, double y) {
    return Json{{"type", type}, {"name", name}, {"x", x}, {"y", y}};
  };
  Json layout = {element("main", "face", 100, 200), element("eye", "a;visible=0", 60, 180),
                 element("eye", "b;visible=0", 160, 180), element("mouth", "m;visible=0", 100, 290),
                 element("nose", "n;visible=1", 0, 0)};
  write({{"contentWidth", 400}, {"contentHeight", 400}, {"layout", layout}});
  const auto face = FaceLayout::load(file, engine::Directory::documents);
  ASSERT_TRUE(face);
  EXPECT_EQ(face->center, (Point{10, -20}));
  EXPECT_EQ(face->layout[3].localPos, (Point{0, 90}));
  EXPECT_FALSE(face->layout[4].isHide);
  layout.erase(0);
  write({{"layout", layout}});
  EXPECT_EQ(FaceLayout::load(file, engine::Directory::documents)->center, Point{}) << "there is no face";
}

}  // namespace
}  // namespace app
