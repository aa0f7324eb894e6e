/*
 * Checks paper parts cut out by hand, from the single piece to the group and the head that hold
 * such pieces. Outlines are given in stage coordinates, cut() or part() turns them into objects on
 * the stage, and the tests then ask for hits, positions, records or rendered pixels. Since a piece
 * takes its own middle as origin, the expected points are worked out from the outlines.
 */
#include <nlohmann/json.hpp>
#include <numeric>

#include "app/character/custom_group.hpp"
#include "app/character/head_group.hpp"
#include "app_fixture.hpp"
#include "engine/files/files.hpp"
#include "engine/graphics/renderer.hpp"
#include "lib/math/geometry.hpp"

namespace app {
namespace {

using engine::Point;

struct CutPartsTest : AppFixture {
  static std::vector<Point> box(double x, double y, double width, double height) {
    return {{x, y}, {x + width, y}, {x + width, y + height}, {x, y + height}};
  }
  std::shared_ptr<CutoffObjectFree> cut(std::vector<Point> outline, const PartOptions& options = {}) {
    auto piece = CutoffObjectFree::create({{.material = "large/10003"}, std::move(outline)}, options);
    run.stage->insert(piece);
    return piece;
  }
  // The piece is on the stage before the group takes it over, so addCutoff() has to carry it into
  // the group without moving it on the screen.
  std::shared_ptr<CustomGroup> part(const std::string& type, std::vector<Point> outline) {
    auto group = run.stage->add<CustomGroup>(partTypeNamed(type).value());
    group->addCutoff(cut(std::move(outline)));
    return group;
  }
  // A box of one by one at scale 1 is a single pixel, so the result is four bytes: red, green,
  // blue and alpha.
  std::vector<unsigned char> pixel(Point at) {
    return run.renderer->picture(*run.stage, engine::Bounds::around(at, {1, 1}), 1).pixels;
  }
  int alphaAt(Point at) { return pixel(at)[3]; }
  static void expectNear(Point a, Point b) { EXPECT_LT(lib::distance(a, b), 1e-3) << a.x << ", " << a.y; }

  // An L with arms 30 wide along the top and the left. The middle of its bounding box, (300, 300),
  // is off the paper, which tells a test of the outline from a test of the box.
  const std::vector<Point> corner{{100, 100}, {500, 100}, {500, 130}, {130, 130}, {130, 500}, {100, 500}};
  const std::vector<unsigned char> red{255, 0, 0, 255};
};

TEST_F(CutPartsTest, OnlySoundOutlinesMakePieces) {
  // In turn: no corners at all, corners on one line and so without area, sides that cross each
  // other, and an outline that passes twice through (5, 5).
  const std::vector<Point> unsound[] = {{},
                                        {{0, 0}, {5, 5}, {9, 9}},
                                        {{0, 0}, {10, 10}, {10, 0}, {0, 10}},
                                        {{0, 0}, {10, 0}, {5, 5}, {10, 10}, {0, 10}, {5, 5}}};
  for (const auto& outline : unsound) EXPECT_FALSE(CutoffObjectFree::create({{}, outline}));

  // The outline alone decides where there is paper: with this material the piece is still opaque
  // in the left arm and clear between the arms.
  run.stage->insert(CutoffObjectFree::create({{.material = "large/none"}, corner}));
  EXPECT_EQ(alphaAt({115, 400}), 255);
  EXPECT_EQ(alphaAt({300, 300}), 0);
}

TEST_F(CutPartsTest, SmallAndThinPiecesAreEasyToPickUp) {
  const auto crumb = cut(box(990, 990, 20, 20)), thin = cut(corner);
  int touches = 0;
  crumb->listen<engine::TouchEvent>([&](auto&) { ++touches; });
  // The crumb ends at (1010, 1010), so this touch is 50 beyond its corner both ways and can only
  // hit through the added room, which shapeContains() knows and polygonContains() leaves out.
  down({1060, 1060});
  EXPECT_EQ(touches, 1);
  EXPECT_TRUE(crumb->shapeContains({1060, 1060}));
  EXPECT_FALSE(crumb->polygonContains({1060, 1060}));
  // The upper arm ends at y = 130: a point 40 below it still counts, one 60 below does not.
  EXPECT_TRUE(thin->shapeContains({300, 170}));
  EXPECT_FALSE(thin->shapeContains({300, 190}));
  // (115, 115) lies on the paper itself, yet a piece made with the playing options does not take
  // it.
  EXPECT_FALSE(cut(corner, PartOptions::playing())->shapeContains({115, 115}));
}

TEST_F(CutPartsTest, PaintStaysOnThePaperAndComesBackWithItsRecord) {
  const auto piece = cut(corner);
  EXPECT_FALSE(piece->getPaint());
  auto brush = std::make_shared<BaseBrush>();
  brush->color = {1, 0, 0};
  brush->setSize(100);
  piece->canvas()->setBrush(brush);
  piece->canvas()->setDrawable(true);
  // The stroke starts on the upper arm and runs down past it; with a brush of size 100 it stays
  // clear of (115, 300), which therefore shows bare paper.
  drag({300, 115}, {300, 400});
  const auto paper = pixel({115, 300});
  const auto record = piece->toPieceData();
  const auto paint = piece->getPaint();
  // The record holds only the name of the paint, so its picture must be on file under that name
  // before pieces are made from the record.
  ASSERT_TRUE(run.files->write(paint->name + ".png",
                               engine::encodePng(run.renderer->picture(*paint, paint->contentBounds(), 1))));

  for (const PartOptions& options : {PartOptions{}, PartOptions::playing()}) {
    // These two checks look at what the round before left on the stage: first the piece painted by
    // hand, then the one rebuilt with default options.
    EXPECT_EQ(pixel({300, 115}), red);
    EXPECT_EQ(alphaAt({300, 200}), 0);
    run.stage->clear();
    // Counted after clear(), so that the piece just taken off the stage does not blur the
    // comparison.
    const int canvases = run.textures->totals().canvases;
    const auto again = CutoffObjectFree::create(record, options);
    run.stage->insert(again);
    EXPECT_EQ(pixel({300, 115}), red);
    EXPECT_EQ(pixel({115, 300}), paper);
    EXPECT_NE(again->paintName, record.surface.paint);
    // Without a canvas getPaint() gives nothing, although the red is still to be seen: the paint
    // is then shown in another way.
    EXPECT_EQ(again->getPaint() != nullptr, !options.noCanvas);
    EXPECT_EQ(run.textures->totals().canvases, canvases);
    again->shadowExpand();
    EXPECT_EQ(run.textures->totals().canvases, canvases + 1);
    again->shadowReset();
    EXPECT_EQ(run.textures->totals().canvases, canvases) << "only a lifted piece has a blurred shadow";
  }
}

TEST_F(CutPartsTest, SavedPaintHasASmoothEdgeOnASlantingCut) {
  engine::Picture dot{3, 3, std::vector<unsigned char>(36)};  // clear all around
  // Each of the nine pixels has four bytes, so byte 16 starts the fifth one, the middle of the
  // picture, which becomes opaque white.
  std::fill_n(dot.pixels.begin() + 16, 4, 255);
  const auto paint = cut({{0, 0}, {300, 0}, {0, 290}})->cloneMesh();
  paint->setFill(run.textures->make(dot));
  // The outline's box has its middle at (150, 145), on the slanting side. With that as the origin,
  // this strip of 30 by 1 crosses the cut, and partly covered pixels show that it is smooth.
  const auto pixels = run.renderer->picture(*paint, {-15, -6, 15, -5}, 1).pixels;
  int between = 0;
  for (size_t i = 3; i < pixels.size(); i += 4) between += pixels[i] > 0 && pixels[i] < 200;
  EXPECT_GT(between, 0);
}

TEST_F(CutPartsTest, TheEdgesAreLitFromTheUpperLeftHoweverThePieceLies) {
  const auto piece = cut(box(400, 400, 200, 200));
  piece->changeMaterial("large/3000");
  const auto brightness = [&](const engine::Bounds& area) {
    const auto pixels = run.renderer->picture(*piece, area, 1).pixels;
    return std::accumulate(pixels.begin(), pixels.end(), 0.) / static_cast<double>(pixels.size());
  };
  // The square turns about its own middle, so it covers the same area in all three poses and the
  // same strips can be measured. Light that was fixed to the piece would move to another side.
  for (const auto& [turn, xScale] : {std::pair{0, 1}, {90, 1}, {180, -1}}) {
    piece->setRotation(turn);
    piece->setScale(xScale, 1);
    const double middle = brightness({450, 450, 550, 550});
    EXPECT_GT(brightness({400, 420, 402, 580}), middle + 8) << "left, turned by " << turn;
    EXPECT_GT(brightness({420, 400, 580, 402}), middle + 8) << "top, turned by " << turn;
    EXPECT_LT(brightness({598, 420, 600, 580}), middle - 8) << "right, turned by " << turn;
    EXPECT_LT(brightness({420, 598, 580, 600}), middle - 8) << "bottom, turned by " << turn;
  }
}

TEST_F(CutPartsTest, ACoveredPieceIsAShadeWithItsOutline) {
  const auto piece = cut({{0, 0}, {400, 0}, {0, 400}});
  const auto outline = piece->createOutline();
  run.stage->add<engine::Group>()->insert(outline);
  outline->parent()->setPosition(70, 30);
  // The outline's parent is shifted by (70, 30) and the piece has moved since, so the second
  // createOutline() must return the same object and also fit the piece's new place.
  piece->setPosition(800, 800);
  piece->setScale(-1, 0.5);
  EXPECT_EQ(piece->createOutline(), outline);
  EXPECT_LT(lib::distance(outline->contentBounds().centre(), {800, 800}), 10);

  piece->showContourWhenCovered();
  piece->showContourWhenCovered();
  EXPECT_TRUE(outline->visible());
  // Undoing the mirroring and the half height takes (900, 750) to (100, 100) in the outline as
  // cut, well inside. The shade there is 255 * 0.1 * 0.65, about 16.6, and calling the method
  // twice must not darken it.
  EXPECT_NEAR(alphaAt({900, 750}), 255 * 0.1 * 0.65, 2);
  piece->showAllWhenNotCovered();
  EXPECT_FALSE(outline->visible());
  piece->setDragAlpha(0.4);
  EXPECT_NEAR(alphaAt({900, 750}), 255 * 0.4, 2);
  piece->setDragAlpha(1);
  EXPECT_EQ(alphaAt({900, 750}), 255);
  // The outline lives in another group, so it would stay behind if the piece did not take it
  // along.
  piece->remove();
  EXPECT_TRUE(outline->removed());
}

TEST_F(CutPartsTest, APieceTellsAllAboutItselfAndCanWearARim) {
  const auto piece = cut(box(100, 200, 300, 300));
  const auto record = piece->serialize();
  EXPECT_EQ(record["shapeVertices"], engine::Json({100, 200, 400, 200, 400, 500, 100, 500}));
  EXPECT_EQ(record["vertices"].size(), 12u);
  EXPECT_EQ(record["position"], engine::Json({{"x", 250}, {"y", 350}}));
  EXPECT_EQ(record["materialName"], "large/10003");

  piece->showSelectedOutline();
  piece->hideSelectedOutline();
  // This point is 3 above the paper's upper edge, where only something around the piece can show.
  EXPECT_LT(alphaAt({250, 197}), 50);
  piece->showSelectedOutline();
  EXPECT_GT(alphaAt({250, 197}), 60);
}

TEST_F(CutPartsTest, AGroupKeepsItsPiecesInPlaceAndItsOriginInTheirMiddle) {
  const auto group = part("body", box(100, 100, 200, 200));
  group->setRotation(90);
  group->setScale(2);
  group->setOutlineVisible(true);
  const auto second = cut(box(400, 0, 400, 400));
  group->addCutoff(second);
  // Turned and doubled, the first piece covers 0 to 400 both ways, still around (200, 200). The
  // second must keep its size and stay upright in spite of the group's transform: its corner is
  // (600, 200) + (200, 200). The origin then moves to (400, 200), the middle of both.
  expectNear(group->pieces()[0]->toContent({}), {200, 200});
  expectNear(second->toContent({200, 200}), {800, 400});
  expectNear(group->position(), group->contentBounds().centre());

  group->setDropShadowVisible(true);  // of both pieces now
  EXPECT_EQ(group->pieces().size(), 2u);
  for (auto* piece : group->pieces()) piece->setVisible(false);
  // With the pieces hidden only the shadow is left. One point lies in each piece's area, and (600,
  // 420) below shows that nothing sticks out at the bottom.
  for (const Point at : {Point{10, 200}, Point{790, 200}}) EXPECT_NEAR(alphaAt(at), 255 * 0.3, 2);
  EXPECT_EQ(alphaAt({600, 420}), 0);
  group->removeCutoff(*second);
  EXPECT_FALSE(group->shapeContains({600, 200}));
  EXPECT_TRUE(group->shapeContains({200, 200}));
}

TEST_F(CutPartsTest, ALimbIsJoinedWhereItIsNearestToTheBody) {
  using Edge = CustomGroup::Edge;
  const auto arm = part("hand", {{100, 400}, {500, 100}, {510, 160}, {200, 500}});
  // Corners close to the extreme share the joint: 510 and 500 are averaged to (505, 130). For
  // yMin, 160 is too far from 100, so one corner decides alone. A condition in place of an edge
  // averages the corners that meet it.
  expectNear(arm->getShapeBoundaryPoint(Edge::xMax), {505, 130});
  expectNear(arm->getShapeBoundaryPoint(Edge::xMin), {100, 400});
  expectNear(arm->getShapeBoundaryPoint(Edge::yMin), {500, 100});
  expectNear(arm->getShapeBoundaryPoint([](Point corner) { return corner.x > 450; }), {505, 130});
  // The room for fingers around a crumb keeps all its corners far from the edges.
  expectNear(part("leg", {{0, 20}, {10, 0}, {30, 30}})->getShapeBoundaryPoint(Edge::yMin), {10, 0});
}

TEST_F(CutPartsTest, ACutFaceIsPickedUpByItsPaperAndItsMembersButNotByItsNose) {
  const auto face = run.stage->add<HeadGroup>();
  face->addCutoff(cut(box(400, 400, 400, 400)));
  expectNear(face->position(), {600, 600});
  const auto hair = part("hair", box(400, 200, 400, 200)), nose = part("nose", box(800, 500, 200, 200));
  for (const auto& member : {hair, nose, part("hat", box(400, 0, 400, 100)), part("ear", box(100, 500, 200, 200))})
    face->members()->addMember(member);
  // The hair was added first, so this order comes from the part types and not from the order of
  // adding.
  EXPECT_LT(face->members()->indexOf(*nose), face->members()->indexOf(*hair));
  EXPECT_EQ(face->surfaces().size(), 1u);
  // The points lie on the paper, the hair, the hat and the ear. The one below lies on the nose
  // alone, beyond the paper's right edge at 800.
  for (const Point at : {Point{600, 600}, {600, 300}, {600, 20}, {150, 600}}) EXPECT_TRUE(face->shapeContains(at));
  EXPECT_FALSE(face->shapeContains({900, 600}));

  face->translateTo({0, 0});
  expectNear(face->contentBounds().centre(), {0, 0});
}

}  // namespace
}  // namespace app
