#include <random>

#include "level_fixture.hpp"
#include "outside.hpp"

namespace loader_test {

using namespace plist;
using namespace levels;
using engine::Point;
using testing::ElementsAre;
using testing::HasSubstr;

using LevelLoading = LevelFixture;

TEST_F(LevelLoading, BuildsTheTreeInDocumentOrderAndSearchesIt) {
  const auto level = load(plist::level(
      {tagged("a", 4), branch("QMBatch", "batch", {tagged("twin", 0), line("refused", {}), tagged("c", 4)}),
       branch("QMLayer", "inner", {tagged("d", 4)}), line("curve", {}), tagged("twin", 9)}));
  EXPECT_EQ(names(level->allSprites()), "a twin c d twin");
  EXPECT_EQ(names(level->spritesWithTag(4)), "a c");
  EXPECT_EQ(names(level->allLayers()), "inner MAIN_LAYER");
  EXPECT_EQ(names(level->allBezierNodes), "curve");
  EXPECT_FALSE(level->bezierWithUniqueName("refused"));
  EXPECT_EQ(qmNode(*level->spriteWithUniqueName("twin")).qmTag, 0);
  EXPECT_EQ(qmNode(*level->getSpriteByUniqueName("twin")).qmTag, 9);
  EXPECT_EQ(levelOf(*level->spriteWithUniqueName("d")), level);
  EXPECT_EQ(level->layerWithUniqueName("MAIN_LAYER"), level->layer);
}

TEST_F(LevelLoading, GivesASpriteItsLookAndTheTriggersOfItsClass) {
  const Entries look = {
      {"Scale", "{2, 3}"}, {"FlipX", true}, {"Angle", 30.0}, {"Opacity", 0.5}, {"Color", "{{1, 0.5}, {0.25, 0}}"}};
  const Entries texts = {{"onLoad", "x"}, {"onTouch", "y"}};
  const auto level = load(plist::level({sprite("a", "{10, 20}", {triggers(texts, "MoveUpDownClass")}, look),
                                        sprite("b", "{0, 0}", {triggers(texts, "default")})}));
  auto& a = dynamic_cast<engine::Shape&>(*level->allSprites()[0]);
  EXPECT_EQ(a.position(), (Point{10, 20}));
  EXPECT_EQ((Point{a.xScale(), a.yScale()}), (Point{-2, 3}));
  EXPECT_EQ(a.rotation(), 30);
  EXPECT_EQ(a.alpha(), 0.5);
  EXPECT_EQ(a.color(), (engine::Color{1, 0.5, 0.25}));
  EXPECT_THAT(qmNode(a).qmUserCustomInfo->properties, ElementsAre(testing::Pair("onLoad", "x")));
  EXPECT_FALSE(qmNode(*level->allSprites()[1]).qmUserCustomInfo);
}

TEST_F(LevelLoading, OnlyListsTheSpritesThatAreLoadedLater) {
  settings.dynamicLoad = true;
  const auto level = load(plist::level({sprite("a"), branch("QMBatch", "batch", {sprite("b")})}));
  EXPECT_EQ(names(level->allSprites()), "");
  settings.qm_addToDirectorGroup(level->layer);
  EXPECT_NE(level->layer->parent(), run.stage.get());
  settings.directorGroup = run.stage;
  settings.qm_addToDirectorGroup(level->layer);
  EXPECT_EQ(level->layer->parent(), run.stage.get());
  const auto& listed = QMSettings::sharedInstance().dynamicLoadedSprites;
  ASSERT_EQ(listed.size(), 2u);
  EXPECT_EQ(listed[1].parent.lock(), level->batchWithUniqueName("batch"));
}

TEST_F(LevelLoading, MergesLevelsAroundTheirGroundAndKeepsTheirNamesApart) {
  LoaderManager manager(*run.stage);
  app.config.testMode = false;
  const auto first = load(plist::level(
      {tagged("s1", 1), branch("QMBatch", "kuai", {tagged("s2", 1)}), tagged("door", 2), tagged("test", 6)}));
  manager.addLoader(first);
  EXPECT_EQ(names({manager.carPosMark, manager.endPosMark}), "s2 door");
  EXPECT_FALSE(manager.hasTestTag);

  app.config.testMode = true;
  const auto second = load(plist::level({branch("QMLayer", "balloons", {sprite("red")}), sprite("door"),
                                         branch("QMBatch", "road", {sprite("door")}), tagged("t", 6)}),
                           {.offset = {100, 0}, .isPhysics = true});
  second->spriteWithUniqueName("door")->translate(1, 0);
  manager.addLoader(second, "road");
  const auto namesIn = [](const engine::Group& group) {
    Objects nodes;
    for (const auto& share : group.children())
      for (const auto& node : static_cast<engine::Group&>(*share).children()) nodes.push_back(node);
    return names(nodes);
  };
  EXPECT_EQ(namesIn(*manager.behind), "s1 door");
  EXPECT_EQ(namesIn(*manager.grounds), "kuai road");
  EXPECT_EQ(namesIn(*manager.front), "door test MAIN_LAYER t MAIN_LAYER");
  EXPECT_EQ(namesIn(*manager.balloons), "balloons");
  EXPECT_EQ(names({manager.carPosMark, manager.endPosMark}), "t door");
  EXPECT_TRUE(manager.hasTestTag);
  EXPECT_EQ(manager.spriteWithUniqueName("door", first.get())->x(), 0);
  EXPECT_EQ(manager.spriteWithUniqueName("door", second.get())->x(), 100);
  manager.findsFirst = true;
  EXPECT_EQ(manager.spriteWithUniqueName("door", second.get())->x(), 101);
  EXPECT_EQ(names(first->allSprites()), "");

  manager.addLoader(load(plist::level({tagged("s3", 1)})));
  EXPECT_EQ(names({manager.carPosMark}), "t") << "a start mark has replaced the test mark";
}

TEST_F(LevelLoading, HidesMergedLevelsAsLongAsTheyAreFarFromTheWindow) {
  LoaderManager manager(*run.stage);
  manager.addLoader(load(plist::level({sprite("near", "{700, 700}")})));
  manager.addLoader(load(plist::level({sprite("far", "{20000, 700}")})));
  const auto shown = [&](int level) {
    manager.hideFarLevels();
    return manager.allSprites()[level]->parent()->visible();
  };
  EXPECT_TRUE(shown(0));
  EXPECT_FALSE(shown(1));
  manager.layer->translate(-19000, 0);
  EXPECT_FALSE(shown(0));
  EXPECT_TRUE(shown(1));
}

TEST_F(LevelLoading, MakesGravityBackgroundParallaxAndWalls) {
  const auto walls = dict({{"WBRect", "{{0, 0}, {800, 600}}"}, {"Category", 1}, {"Mask", 1}, {"TagRight", 7}});
  const auto drift = dict({{"UniqueName", "drift"},
                           {"ContinuousScrolling", true},
                           {"Direction", 1},
                           {"Speed", 600.0},
                           {"Sprites", array({dict({{"SpriteName", "cloud"}, {"RatioX", 0.5}, {"RatioY", 0.0}})})}});
  const Element shapes[] = {fixture({{"Name", "tail"}, {"QMShapePositionOffset", "{-100, 0}"}}),
                            fixture({{"Name", "nose"}, {"Tag", 5}})};
  write("test.pqms", plist::level({sprite("cloud", "{1700, 0}"),
                                   sprite("box", "{400, 300}", {body(dynamic, {shapes[0], shapes[1]})}, {{"Tag", 3}})},
                                  {{"WBInfo", walls}, {"Gravity", "{20, 0}"}, {"PARALLAX_INFO", array({drift})}})
                         .lines);
  run.physics->start();
  std::vector<double> progress;
  run.events.listen<LevelLoadingProgress>([&](auto& event) { progress.push_back(event.progress); });
  const auto level = std::make_shared<QuillmapLoader>("test.pqms", settings);
  level->instantiateObjects();
  level->addPhysics();
  EXPECT_THAT(progress, ElementsAre(0, 0.05, 0.6, 0.65, 0.7, 0.8, 0.9, 1));
  EXPECT_EQ(level->layer->child(0).contentBounds(), (engine::Bounds{0, 0, 800, 600}));

  std::vector<std::string> heard;
  for (const auto moment : {TagCollisions::beginOrEnd, TagCollisions::pre, TagCollisions::post})
    level->collisions.registerCallback(moment, 3, 7, [&, moment](TagCollision& hit) {
      heard.push_back(std::to_string(moment) + " " + hit.a.qmFixtureName + std::to_string(hit.a.qmFixtureId) + " " +
                      hit.b.qmFixtureName);
      level->collisions.cancelCallback(moment, 3, 7);
    });
  wait(1000 + frameTime);
  EXPECT_THAT(heard, ElementsAre("0 nose5 QM_PHYSIC_BOUNDARIES_RIGHT", "1 nose5 QM_PHYSIC_BOUNDARIES_RIGHT",
                                 "2 nose5 QM_PHYSIC_BOUNDARIES_RIGHT"));
  EXPECT_NEAR(level->spriteWithUniqueName("box")->x(), 750, 3);
  EXPECT_EQ(level->getGameWorldRect(), (Rect{{0, 0}, {800, 600}}));
  EXPECT_EQ(level->allParallaxes(), std::vector{level->parallaxWithUniqueName("drift")});
  EXPECT_EQ(names(level->parallaxWithUniqueName("drift")->spritesInNode()), "cloud");
  const auto cloud = level->spriteWithUniqueName("cloud");
  EXPECT_NEAR(cloud->x(), 1400, 1e-6);

  cloud->setX(-46);  // the next frame takes it out on the left, and it comes back two screens further right
  run.frame();
  EXPECT_NEAR(cloud->x(), 2 * 1536 - 51, 1e-6);
  level->setPaused(true);
  wait(100);
  level->setPaused(false);
  run.frame();
  EXPECT_NEAR(cloud->x(), 2 * 1536 - 56, 1e-6);
}

TEST_F(LevelLoading, FailsWithTheNameOfTheFileAndLeavesNothingBehind) {
  const Elements living = {line("ground", {"{0, 0}", "{9, 0}"}, fixed), sprite("a", "{0, 0}", {animation("grow")})};
  const auto withLiving = [&](const Element& last) { return plist::level({living[0], living[1], last}).lines; };
  std::string deep;
  for (int i = 0; i < 100000; ++i) deep += "<dict>\n";
  write("sprites/deep.sheet", deep);
  const std::pair<std::string, const char*> cases[] = {
      {"", "test.pqms"},
      {deep, "test.pqms"},
      {plist::level(living, {{"Author", "Idra Vosmer"}}).lines, "test.pqms"},
      {plist::level(living, {{"NODES_INFO", array({1})}}).lines, "test.pqms"},
      {plist::level({}, {{"NODES_INFO", array({branch("QMLayer", "other", living)})}}).lines, "test.pqms"},
      {withLiving(sprite("b", "{0, 0}", {{"TBSceneName", "deep.sheet"}})), "deep.sheet"},
      {withLiving(sprite("b", "{0, 0}", {triggers({{"onButtonPress", " "}, {"onLoad", "x,target=y"}})})), "test.pqms"}};
  run.frame();
  const Census before(run);
  for (const auto& [text, file] : cases) {
    EXPECT_THAT(failureOf([&] { play(text); }), HasSubstr(file));
    EXPECT_EQ(Census(run), before);
    EXPECT_FALSE(run.physics->running());
  }
  EXPECT_THAT(failureOf([&] { Level::loadLevel("absent", settings); }), HasSubstr("absent.pqms"));
}

TEST_F(LevelLoading, SurvivesDocumentsWhoseLinesAreLostOrHoldWildValues) {
  const Entries motor = {{"EnableMotor", true}, {"MotorSpeed", 5.0}, {"MaxTorque", 5.0}, {"MaxMotorForce", 5.0},
                         {"Axis", "{1, 1}"},    {"Frequency", 2.0},  {"Damping", 0.5},   {"Ratio", 1.0},
                         {"EnableLimit", true}, {"UpperAngle", 9.0}};
  Elements joints;
  for (const int type : {0, 1, 2, 3, 5, 6, 8}) joints.push_back(joint("j", type, "a", "b", motor));
  const auto polygon = fixture({{"Fixture", array({array({"{0, 0}", "{90, 0}", "{30, 30}", "{0, 90}"})})}});
  const std::string whole =
      plist::level({line("way", {"{0, 60}", "{500, 60}"}, fixed), sprite("a", "{0, 0}", {body(dynamic, {polygon})}),
                    sprite("b", "{90, 0}", {body(dynamic, {fixture({{"IsCircle", true}})})}),
                    sprite("c", "{0, 0}", {path("way"), animation("grow"), body(dynamic)})},
                   {{"JOINTS_INFO", array(joints)}})
          .lines;
  const char* const numbers[] = {"1e308", "-1e308", "1e30", "9e6", "-9e6", "1e-30", "0", "-1", "nan"};
  std::mt19937 random(1);
  const Census before(run);
  const Console console;
  for (int round = 0; round < 150; ++round) {
    std::string text;
    std::istringstream lines(whole);
    for (std::string row; std::getline(lines, row);) {
      const std::string number = numbers[random() % std::size(numbers)];
      if (round % 3 == 0 && random() % 100 == 0) continue;
      if (row.find("<real>") != row.npos && random() % 8 == 0) row = "<real>" + number + "</real>";
      if (row.find("<string>{") != row.npos && random() % 12 == 0) row = "<string>{" + number + ", 5}</string>";
      text += row + "\n";
    }
    failureOf([&] { play(text); });
    wait(100);
  }
  scene.reset();
  run.frame();
  EXPECT_EQ(Census(run), before);
}

}  // namespace loader_test
