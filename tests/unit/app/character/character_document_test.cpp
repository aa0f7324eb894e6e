#include <gmock/gmock.h>

#include <random>

#include "app/character/draw_config.hpp"
#include "app/character/paper_surface.hpp"
#include "app/works/course.hpp"
#include "character_fixture.hpp"
#include "lib/math/geometry.hpp"

namespace {

using namespace app;

struct Documents : CharacterFixture {
  static std::vector<std::string> namesOf(const CombinationObject& character) {
    std::vector<std::string> names;
    for (const auto& part : character.parts()) names.push_back(part->spineName);
    return names;
  }
  static void eachSurface(CharacterPart& part, const std::function<void(PaperSurface&)>& visit) {
    for (PaperSurface* surface : part.surfaces()) visit(*surface);
    if (part.members()) part.members()->eachMember([&](CharacterPart& member) { eachSurface(member, visit); });
  }
};

TEST_F(Documents, OnlyAListOfElementsIsOne) {
  EXPECT_FALSE(CharacterDocument::load(work));
  const std::string deep = std::string(100000, '[') + std::string(100000, ']');
  for (const std::string& text : {deep, {""}, {"{\"info\": ["}, {"[]"}, {"7"}, {"{}"}, {R"({"info": {}})"}}) {
    ASSERT_TRUE(run.files->write(work.folder + "data.json", text));
    EXPECT_FALSE(CharacterDocument::load(work)) << text.substr(0, 20);
  }
  for (const auto& [stored, read] : {std::pair<Json, double>{1.25, 1.25}, {0, 1}, {"2", 1}, {1e300, 1}})
    EXPECT_EQ(CharacterDocument::read({{"info", Json::array()}, {"roleScale", stored}}, work)->roleScale, read);
}

TEST_F(Documents, ADamagedElementIsLeftOutAndItsNeighboursStay) {
  const std::pair<const char*, Json> damages[] = {
      {"", 5},
      {"/spineType", "rocket"},
      {"/spineType", "cutoff"},
      {"/spine", 5},
      {"/transform", nullptr},
      {"/transform/x", "1"},
      {"/transform/y", 1e30},
      {"/transform/xScale", 0},
      {"/transform/yScale", -1e9},
      {"/transform/rotation", std::nan("")},
      {"/partials", Json::array()},
      {"/partials/0", "handL"},
      {"/partials/0/0", 1},
      {"/partials/0/0", "tail"},
      {"/partials/0/1", nullptr},
  };
  for (const auto& [place, value] : damages) {
    Json hand = limb("handL");
    hand[Json::json_pointer(place)] = value;
    const CombinationObject character(documentOf({limb("legL"), hand, limb("body")}), PartOptions::playing());
    ASSERT_EQ(character.count(), 2) << place << " " << value;
    EXPECT_EQ(character.parts()[1]->type, PartType::body);
  }
}

TEST_F(Documents, ADamagedPieceIsLeftOutAndWithTheLastOneItsPart) {
  const std::pair<const char*, Json> damages[] = {
      {"/custom", nullptr},
      {"/custom/material", nullptr},
      {"/custom/vertices", {0, 0, 9, 9}},
      {"/custom/vertices", {0, 0, 90, 0, 90, 90, 0}},
      {"/custom/vertices/2", 1e6},
      {"/custom/vertices", {0, 0, 90, 90, 90, 0, 0, 90}},              // crosses itself
      {"/custom/vertices", {0, 0, 10, 0, 5, 5, 10, 10, 0, 10, 5, 5}},  // touches itself
  };
  for (const auto& [place, value] : damages) {
    Json damaged = piece(100, 100);
    damaged[Json::json_pointer(place)] = value;
    const CombinationObject character(documentOf({element("customGroup", "hand/custom", {}, Json::array({damaged})),
                                                  element("customGroup", "body/custom", {}, {damaged, piece(50, 50)})}),
                                      {});
    ASSERT_THAT(namesOf(character), testing::ElementsAre("body/custom")) << place << " " << value;
    EXPECT_EQ(character.parts()[0]->surfaces().size(), 1u);
  }
}

TEST_F(Documents, WhatShowsNothingItselfStaysIfItCarriesSomething) {
  Json hidden = limb("body"), hands = limb("hand");
  hidden["partials"][0][1] = 0;
  const Json eye = element("eye", "eye/1_l"), cutFace = element("headGroup", "headGroup/custom");
  Json withEye = cutFace;
  withEye["children"] = {eye};
  const CombinationObject character(documentOf({hidden, hands, cutFace, withEye}), {});
  ASSERT_THAT(namesOf(character), testing::ElementsAre("roles1/princess", "roles1/princess", "headGroup/custom"));
  EXPECT_TRUE(character.parts()[0]->surfaces().empty());
  EXPECT_EQ(character.parts()[1]->type, PartType::hand);
  const SpineAnimation& both = *character.parts()[1]->spine();
  EXPECT_TRUE(both.getChildByName("handL") && both.getChildByName("handR"));
  EXPECT_EQ(character.parts()[2]->members()->getMembersCount(PartType::eye), 1);
}

TEST_F(Documents, NestAndGrowNoFurtherThanACharacterDoes) {
  Json nested = element("head", "face/1");
  for (int i = 0; i < 20; ++i) nested = element("head", "face/1", {}, Json::array({nested}));
  EXPECT_TRUE(documentOf(Json::array({nested})).info.at(0).children.empty());
  EXPECT_LE(documentOf(Json(5000, limb("body"))).info.size(), 1000u);
}

TEST_F(Documents, AMissingOrForeignPartBecomesTheFirstOfItsType) {
  const auto first = [](const char* type) { return drawConfig().getDefaultComponent(*partTypeNamed(type)).value(); };
  const CombinationObject character(
      documentOf({limb("body", {}, "roles1/nobody"), limb("legL", {}, "roles1/../roles1/angel"),
                  element("head", "tutorial"), element("eye", "mouth/1"), element("headComponent", "hair/none_r"),
                  element("headComponent", "nose/../nose/2"), element("headComponent", "/etc/passwd"),
                  element("headComponent", "roles1/princess"), element("headComponent", "horn/2_r")}),
      PartOptions::playing());
  EXPECT_THAT(namesOf(character), testing::ElementsAre("roles1/princess", "roles1/princess", first("face"),
                                                       first("eye"), first("hair"), first("nose"), "horn/2_r"));
}

TEST_F(Documents, NamesOfPapersAndPaintingsLeadNowhereElse) {
  for (const std::string& hostile :
       {std::string("../other/x"), {"/tmp/x"}, {"a//b"}, {"a\\b"}, {"x.png"}, std::string("x\0y", 3)}) {
    Json body = limb("body"), cut = piece(100, 100);
    cut["custom"].update(body["custom"]["body"] = {{"material", hostile}, {"paint", hostile}});
    const auto document = documentOf({body, element("customGroup", "leg/custom", {}, Json::array({cut}))});
    EXPECT_EQ(document.info.at(0).surfaces.at("body"), SurfaceData{}) << hostile;
    EXPECT_EQ(document.info.at(1).children.at(0).piece.surface, SurfaceData{"texture_default"}) << hostile;
  }
  Json body = limb("body");
  body["custom"]["body"] = {{"material", "large/1"}, {"paint", "other/x"}};
  EXPECT_EQ(documentOf(Json::array({body})).info.at(0).surfaces.at("body"), SurfaceData{"large/1"});
  Json cut = piece(100, 100);
  cut["custom"]["paint"] = "a-b";
  EXPECT_EQ(documentOf(Json::array({element("customGroup", "leg/custom", {}, Json::array({cut}))}))
                .info.at(0)
                .children.at(0)
                .piece.surface.paint,
            "");
}

TEST_F(Documents, PartsStandWhereTheStoredTextSays) {
  const Json stored = Json::parse(R"({"version": 1, "roleScale": 1.2, "info": [
    {"spineType": "other", "spine": "roles1/princess", "partials": [["handL", 1]], "custom": [],
     "transform": {"x": 300, "y": 900, "xScale": 1.4, "yScale": 1.4, "rotation": 30, "worldX": 7, "worldY": 7,
                   "worldScaleX": 7, "worldScaleY": 7, "worldRotation": 7}},
    {"spineType": "headGroup", "spine": "headGroup/custom",
     "transform": {"x": 700, "y": 500, "xScale": 0.5, "yScale": 0.5, "rotation": 90},
     "custom": {"cutoffGroup": {"x": 10, "y": 20}, "othersGroup": {"x": 0, "y": -6}},
     "children": [
       {"spineType": "cutoff", "transform": {"x": 30, "y": 0, "xScale": -2, "yScale": 2, "rotation": 0},
        "custom": {"material": "large/1", "paint": "AbCdEf012345", "vertices": [500, 700, 900, 700, 500, 900]}},
       {"spineType": "eye", "spine": "eye/1_r", "isHeadComponent": true,
        "transform": {"x": 100, "y": -54, "xScale": 1, "yScale": 1, "rotation": 0}}]}]})");
  const CombinationObject character(CharacterDocument::read(stored, work).value(), PartOptions::playing());
  const auto expectAt = [](Point place, Point wanted) { EXPECT_LT(lib::distance(place, wanted), 0.01); };
  CharacterPart &hand = *character.parts().at(0), &face = *character.parts().at(1);
  EXPECT_EQ(character.roleScale, 1.2);
  expectAt(hand.toContent(hand.localBounds().centre()), {300, 900});
  const auto& piece = dynamic_cast<CutoffObjectFree&>(*face.surfaces().at(0));
  engine::Bounds corners;
  for (const Point corner : piece.corners()) corners.add(piece.toContent(corner));
  expectAt({corners.xMin, corners.yMin}, {590, 320});
  expectAt({corners.xMax, corners.yMax}, {790, 720});
  expectAt(face.members()->getMembersByKey(PartType::eye).at(0)->contentBounds().centre(), {730, 550});
}

TEST_F(Documents, AHeadStandsAtTheSamePlaceHoweverItIsShown) {
  const auto document = documentOf(
      Json::array({element("head", "face/1", {}, Json::array({cutPart("hair", {700, -700}, 300, 300, "large/1")}))}));
  const auto faceWith = [&](PartOptions options) {
    return CombinationObject(document, options).parts().at(0)->originMain()->toContent({});
  };
  for (const PartOptions& options : {PartOptions::playing(), {.noShadow = true}})
    EXPECT_LT(lib::distance(faceWith({.editMode = true}), faceWith(options)), 0.01);
}

TEST_F(Documents, AHeadIsPlacedByABoxThatHoldsEachEyeAtTwiceItsSize) {
  const Json eye = element("eye", "eye/1_l", {600, 0});
  const CombinationObject character(documentOf(Json::array({element("head", "face/1", {}, Json::array({eye}))})),
                                    PartOptions::playing());
  CharacterPart& head = *character.parts().at(0);
  const engine::Bounds white = head.members()->getMembersByKey().at(0)->spine()->contentBounds();
  EXPECT_NEAR(head.contentBounds().xMin, -(white.centre().x + white.width()), 0.01);
}

TEST_F(Documents, AMissingPaperKeepsItsNameAndADamagedPaintingIsNone) {
  Json body = limb("body");
  body["custom"]["body"] = {{"material", "large/404"}, {"paint", "broken"}};
  ASSERT_TRUE(run.files->write(work.folder + "broken.png", "\x89PNG and no more"));
  const CombinationObject character(documentOf(Json::array({body})), {});
  const auto& surface = static_cast<PaperSurface&>(*character.parts().at(0)->spine()->getChildByName("body"));
  EXPECT_EQ(surface.toData().material, "large/404");
  EXPECT_FALSE(surface.getPaint());
}

TEST_F(Documents, WhateverIsDoneToOneItGivesACharacterThatDances) {
  Json sound = Json::parse(run.files->read(course.folder + "data.json", course.directory).value());
  for (const Json& part : cutCharacter()) sound["info"].push_back(part);
  const auto keepsPicturesLoaded = show<SpineMonster>(CharacterDocument::read(sound, work).value());
  keepsPicturesLoaded->setVisible(false);

  std::vector<Json::json_pointer> places;
  for (const Json leaves = sound.flatten(); const auto& [path, value] : leaves.items())
    for (Json::json_pointer place(path); !place.empty(); place.pop_back()) places.push_back(place);
  const Json odd = Json::parse(R"([null, true, 0, -1, 0.001, 99, -4000, 1e308, "", "../..", "body", "head", "root",
      "eye", "cutoff", "headGroup", "customGroup", "other", "head/custom", "roles1/template", [], {}, [[]]])");
  std::mt19937 chance(7);
  const auto anyOf = [&](const auto& all) -> auto& { return all[chance() % all.size()]; };

  for (int round = 0; round < 300; ++round) {
    Json damaged = sound;
    for (int i = 0; i < 12; ++i)
      if (const auto& place = anyOf(places); place.to_string() != "/info" && damaged.contains(place))
        damaged[place] = chance() % 3 ? anyOf(odd) : sound[anyOf(places)];
    SCOPED_TRACE(damaged.dump());
    const auto monster = show<SpineMonster>(CharacterDocument::read(damaged, work).value());
    monster->playAction("greeting");
    monster->spine().updateNow(300);
    if (round % 20 == 0) run.frame();
    EXPECT_TRUE(std::isfinite(monster->contentWidth() + monster->contentHeight()));
    monster->remove();
  }
}

TEST_F(Documents, EveryCourseLooksLikeItsPicture) {
  for (const Course& each : allCourses()) {
    if (each.isFree()) continue;
    const auto thumb = run.stage->addImage(each.source().folder + "thumb.png");
    const auto character =
        show<CombinationObject>(load(each.source()), PartOptions{.noCanvas = true, .noShadow = true, .useThumb = true});
    const engine::Bounds box = character->contentBounds();
    thumb->setSize(box.width(), box.height());
    thumb->setPosition(box.centre());
    EXPECT_LT(difference(pictureOf(*character, box), pictureOf(*thumb, box), 80), 0.03) << each.key;
    run.stage->clear();
  }
}

TEST_F(Documents, ASavedCharacterIsTheSamePictureAgain) {
  auto brush = std::make_shared<BaseBrush>();
  brush->loadPreset(brushPreset("default"));
  brush->setSize(100);
  brush->color = {0.1, 0.2, 0.9};

  for (const auto& document : {load(course), documentOf(cutCharacter())}) {
    auto character = show<CombinationObject>(document, PartOptions{.editMode = true});
    const auto fresh = pictureOf(*character);
    for (int count = 0; const auto& part : character->parts()) {
      part->rotate(7);
      part->setScaleValue(0.1);
      if (part->members())
        part->members()->getMembersByKey(PartType::mouth).at(0)->translate(-700, 30);  // off the face
      eachSurface(*part, [&](PaperSurface& surface) {
        if (!surface.canvas()) return;
        if (++count % 2) surface.changeMaterial("large/102");
        surface.canvas()->setBrush(brush);
        surface.canvas()->setDrawable(count % 3);
      });
    }
    const auto unpainted = pictureOf(*character);
    for (const auto& part : character->parts()) drag(part->toContent({}), part->toContent({90, 120}), 4);
    const auto painted = pictureOf(*character);
    ASSERT_GT(difference(fresh, unpainted), 0.2);
    ASSERT_GT(difference(unpainted, painted), 0.03);

    for (const char* time : {"first", "second"}) {  // what was only loaded is saved again, under new names
      save(*character);
      Works::tidyUp();
      character->remove();
      character = show<CombinationObject>(load(work), PartOptions{.editMode = true});
      EXPECT_LT(difference(painted, pictureOf(*character)), 0.001) << time;
    }
    character->remove();
    character = show<CombinationObject>(load(work), PartOptions::playing());
    EXPECT_LT(difference(painted, pictureOf(*character), 60), 0.01);
    character->remove();
  }
}

TEST_F(Documents, PaintOnCutPaperStaysSharpHoweverOftenItIsSaved) {
  Json slanting = cutPart("body", {}, 1, 1, "large/3001");
  slanting["children"][0]["custom"]["vertices"] = {300.3, 300.2, 903.77, 310.1, 890.5, 900.65, 310.7, 880.4};
  auto character = show<CombinationObject>(documentOf(Json::array({slanting})), PartOptions{.editMode = true});
  const auto paint = [&](Point from, Point to) {
    const auto& canvas = character->parts()[0]->surfaces()[0]->canvas();
    auto brush = std::make_shared<BaseBrush>();
    brush->color = {1, 0, 0};
    brush->setSize(8);
    canvas->setBrush(brush);
    canvas->setDrawable(true);
    drag(character->toContent(from), character->toContent(to));
    canvas->setDrawable(false);
  };
  for (double x = -200; x <= 200; x += 40) paint({x, -150}, {x, 200});
  const engine::Bounds lines{568, 924, 968, 1224};
  const auto before = run.renderer->picture(*character, lines, 1);
  for (int round = 0; round < 5; ++round) {
    save(*character);
    character->remove();
    character = show<CombinationObject>(load(work), PartOptions{.editMode = true});
    paint({-250, -250}, {-240, -250});
  }
  EXPECT_LT(difference(before, run.renderer->picture(*character, lines, 1), 48), 0.002);
}

}  // namespace
