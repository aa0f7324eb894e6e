#include "app/character/container_object.hpp"
#include "character_fixture.hpp"
#include "lib/math/geometry.hpp"

namespace {

using namespace app;

/// The picture of a face, 400 by 400 and far from its bone: as a region, as a mesh, and as a mesh whose lower right
/// corner hangs half on the bone "chin".
struct Meshes : CharacterFixture {
  const Json region = Json::parse(R"({"x": 300, "y": 100, "width": 400, "height": 400})"),
             plain = Json::parse(R"({"type": "mesh", "width": 400, "height": 400, "uvs": [0, 0, 1, 0, 1, 1, 0, 1],
               "triangles": [0, 1, 2, 2, 3, 0], "vertices": [100, 300, 500, 300, 500, -100, 100, -100]})"),
             weighted = with(plain, "vertices", Json::parse(R"([1, 0, 100, 300, 1,  1, 0, 500, 300, 1,
               2, 0, 500, -100, 0.5, 1, 0, 0, 0.5,  1, 0, 100, -100, 1])"));
  Json document = Json::parse(R"({
    "bones": [{"name": "root"}, {"name": "chin", "parent": "root", "x": 500, "y": -100}],
    "slots": [{"name": "main", "bone": "root", "attachment": "main"}],
    "animations": {
      "drop": {"bones": {"chin": {"translate": [{"time": 0}, {"time": 1, "y": -400}]}}},
      "pull": {"deform": {"default": {"main": {"main": [{"time": 0}, {"time": 1, "offset": 3, "vertices": [80]}]}}}},
      "rest": {}}})");

  static Json with(Json record, const char* key, const Json& value) {
    record[key] = value;
    return record;
  }
  std::shared_ptr<SpineAnimation> make(const Json& attachment, bool flipX = false) {
    document["skins"]["default"]["main"]["main"] = attachment;
    const auto file = std::make_shared<SkeletonFile>("face/1", document);
    const auto paper = [file](const engine::skeleton::Slot& slot) {
      return std::make_shared<ContainerObject>(*file, slot, PartOptions{}, nullptr);
    };
    auto node = show<SpineAnimation>(file, paper, flipX);
    node->stopUpdate();
    return node;
  }
  static PaperSurface& surfaceOf(SpineAnimation& node) {
    return static_cast<PaperSurface&>(*node.getChildByName("main"));
  }
  /// Returns where a vertex of the shape lies, in the skeleton's coordinates.
  static Point vertexOf(SpineAnimation& node, engine::Shape& shape, int index) {
    const auto vertex = dynamic_cast<engine::Mesh&>(shape).edit()[index];
    return node.toLocal(shape.toContent({vertex.x, vertex.y}));
  }
  void scribble(SpineAnimation& node) {
    auto brush = std::make_shared<BaseBrush>();
    brush->color = {0, 0, 1};
    brush->setSize(40);
    PaperSurface& surface = surfaceOf(node);
    surface.changeMaterial("large/3001");
    surface.canvas()->setBrush(brush);
    surface.canvas()->setDrawable(true);
    const Point middle = surface.view()->contentBounds().centre();
    drag(middle + Point{-80, -60}, middle + Point{300, 100});
    surface.canvas()->setDrawable(false);
  }
};

TEST_F(Meshes, DrawnOnlyOnceTheyLookAndTakePaintLikeARegion) {
  document["bones"][0]["rotation"] = 30;
  for (const bool flipX : {false, true}) {
    std::vector<engine::Picture> pictures;
    for (const Json& attachment : {region, plain, weighted}) {
      const auto node = make(attachment, flipX);
      scribble(*node);
      EXPECT_TRUE(surfaceOf(*node).getPaint());
      pictures.push_back(pictureOf(*node, {68, 324, 1468, 1424}));
      EXPECT_LT(difference(pictures.front(), pictures.back()), 0.01);
      node->remove();
    }
  }
}

TEST_F(Meshes, PaperAndPaintFollowBonesByTheirWeights) {
  const auto node = make(weighted);
  scribble(*node);
  node->play(0, "drop");
  node->updateNow(500);
  for (const auto& shape : {surfaceOf(*node).view(), surfaceOf(*node).canvas()->view()}) {
    EXPECT_LT(lib::distance(vertexOf(*node, *shape, 0), {100, -300}), 0.01);
    EXPECT_LT(lib::distance(vertexOf(*node, *shape, 2), {500, 200}), 0.01);
  }
}

TEST_F(Meshes, DeformationsRunMixAndEnd) {
  for (const Json& attachment : {plain, weighted}) {
    const auto node = make(attachment);
    const auto raisedAfter = [&](double milliseconds) {
      node->updateNow(milliseconds);
      return -300 - vertexOf(*node, *surfaceOf(*node).view(), 1).y;
    };
    node->state.mixAll(0.4);
    node->play(0, "pull");
    EXPECT_NEAR(raisedAfter(500), 40, 0.01);
    EXPECT_NEAR(raisedAfter(900), 80, 0.01);
    node->play(0, "rest");
    EXPECT_NEAR(raisedAfter(100), 60, 0.01);
    node->play(1, "pull");  // lies over the lower track
    EXPECT_NEAR(raisedAfter(100), 8, 0.01);
    node->state.clear();
    EXPECT_NEAR(raisedAfter(100), 0, 0.01);
  }
}

TEST_F(Meshes, MayShareAPicture) {
  document["slots"][0]["attachment"] = "copy";
  document["skins"]["default"]["main"]["copy"] = with(plain, "path", "main");
  const auto file = std::make_shared<SkeletonFile>("face/1", document);
  const auto node = show<SpineAnimation>(file);
  const auto shows = [&](const char* name, const char* picture) {
    const auto* shape = dynamic_cast<engine::Shape*>(node->getChildByName(name));
    return shape && shape->texture() == run.textures->load(file->imagePath(picture));
  };
  EXPECT_TRUE(shows("copy", "main"));
  node->newCustomedSkin("copy", "main-blush", {});
  node->updateNow(0);
  EXPECT_TRUE(shows("main-blush", "main-blush"));
}

TEST_F(Meshes, UnsoundOnesLeaveTheirSlotEmpty) {
  for (const Json& attachment :
       {with(plain, "triangles", {0, 1, 4}), with(plain, "triangles", {0, 1}), with(plain, "vertices", {1, 0, 0, 0, 1}),
        with(plain, "vertices", {1, 2, 0, 0, 1, 0, 0, 0, 0}), with(region, "type", "boundingbox")})
    EXPECT_FALSE(make(attachment)->getChildByName("main")) << attachment;
}

}  // namespace
