/*
 * Three kinds of try-out are put together here: canvases that share one brush, a sheet that
 * analyses a drawn shape, and tiles with a computed outline. PaintingPage gives the scenes their
 * labels and the buttons between them. In PaintingScene the shared brush is the link: a tap on a
 * sample changes that one object, and the canvases paint with it from then on. ShapeSheet gathers
 * a stroke point by point and does its geometry on release, while the tiles are redrawn as a whole
 * after each switch.
 */
#include "painting.hpp"

#include <cmath>

#include "app/painting/canvas.hpp"
#include "app/painting/canvas_utility.hpp"
#include "app/painting/dual_render_texture.hpp"
#include "app/painting/material.hpp"
#include "app/painting/mesh_utility.hpp"
#include "app/screens/loading.hpp"
#include "engine/display/text.hpp"
#include "engine/graphics/outline.hpp"
#include "engine/run.hpp"
#include "lib/app.hpp"
#include "lib/controls/image_button.hpp"
#include "lib/graphics/display_ext.hpp"
#include "lib/graphics/images.hpp"
#include "lib/math/blob_outline.hpp"
#include "lib/math/clipping.hpp"
#include "lib/math/map.hpp"
#include "toolkit.hpp"
#include "wall.hpp"

namespace scenes {
namespace {

using namespace engine;

constexpr Color ink{0.23f, 0.16f, 0.15f};
constexpr Color crayons[] = {{0.89f, 0.34f, 0.18f}, {0.95f, 0.68f, 0.1f}, {0.25f, 0.6f, 0.3f},
                             {0.15f, 0.5f, 0.75f},  {0.5f, 0.3f, 0.65f},  {0.85f, 0.35f, 0.55f}};

/// A canvas that draws an even line. A dot marks its beginning, and an arrow its end.
class LineCanvas : public app::RenderTextureCanvas {
  using RenderTextureCanvas::RenderTextureCanvas;
  // Takes the place of the stamps: the same points become a line.
  void drawMeshPoints(std::span<const Point> points) override { drawMeshLines(points); }
  void onDrawBegan(Point at) override { drawDebugDot(at); }
  void onDrawRelease(Point at) override { drawArrow(at); }
};

}  // namespace

void PaintingPage::addLabel(const std::string& text, Point at, double size) {
  const auto label = view().add<Text>(text, at.x, at.y, Font::app, size);
  label->setColor(ink);
  label->name = text;
}

void PaintingPage::addWay(const std::string& name, const std::string& scene, double x) {
  const auto way = newWayTo(*this, name + ".png", scene);
  way->name = name;
  way->setPosition(x, lib::app().screen.t + 90);
  way->setScale(0.6);
  view().insert(way);
}

void PaintingScene::onCreate() {
  addWall(view(), "large/1060");
  const auto brush = std::make_shared<app::BaseBrush>();
  brush->loadPreset(app::brushPreset("default"));
  brush->color = crayons[0];
  addSamples(brush);

  constexpr double width = 270, height = 400;
  const auto flag = std::make_shared<Mesh>(std::vector<Point>{{-120, -190}, {130, -150}, {120, 190}, {-130, 150}},
                                           std::vector<std::uint32_t>{0, 1, 2, 0, 2, 3},
                                           std::vector<Point>{{0, 0}, {1, 0}, {1, 1}, {0, 1}});
  // The flag owns this subscription and is captured by reference, so the listener ends with the
  // flag and does not keep it alive.
  flag->own(run().events.listen<FrameEvent>([&flag = *flag](FrameEvent& frame) {
    for (int i = 0; i < 4; ++i) {
      // Vertices 0 and 3 form the left side, 0 and 1 the top. `left` also shifts the sine by 1
      // radian, so the two sides wave out of step. The top corners move between -188 and -152.
      const bool left = i == 0 || i == 3;
      flag.setVertex(i, {left ? -125.0 : 125.0, (i < 2 ? -170 : 170) + 18 * std::sin(frame.time / 400 + left)});
    }
  }));
  const auto paper = std::make_shared<app::Material>("assets/images/textures/large/102.jpg", width, height);
  const auto dual = std::make_shared<app::DualRenderTexture>(width, height, paper);
  dual->setBlendMode(Blend::multiply);
  const auto mesh = std::make_shared<app::RenderTextureCanvas>(width, height, flag);
  mesh->texture()->draw(std::make_shared<Rectangle>(0, 0, width, height));
  flag->setColor({0.8f, 0.9f, 1});
  const std::pair<const char*, std::shared_ptr<app::BaseCanvas>> canvases[] = {
      {"stamps", std::make_shared<app::RenderTextureCanvas>(width, height)},
      {"line", std::make_shared<LineCanvas>(width, height)},
      {"mesh", mesh},
      {"on paper", dual},
      {"dots", std::make_shared<app::Canvas>(width, height, app::Brush(20, crayons[3]))}};
  // The middles are 300 apart, from 168 to 1368, which leaves gaps of 30 between canvases 270
  // wide. Each one receives the same brush pointer, so a sample tapped later changes them
  // together.
  for (Point middle{168, 1680}; const auto& [name, canvas] : canvases) {
    view().add<Rectangle>(middle.x, middle.y, width, height)->setStroke(6, {0.95f, 0.72f, 0.29f});
    canvas->setPosition(middle);
    canvas->setBrush(brush);
    view().insert(canvas);
    addLabel(name, middle + Point{0, 235});
    middle.x += 300;
  }
  addWay("back", "toolkit_pages", 90);
  addWay("next", "toolkit_shapes", 1446);
  app::Loading::destroy();
}

void PaintingScene::addSamples(const std::shared_ptr<app::BaseBrush>& taken) {
  constexpr double width = 370, height = 176, top = 170;
  // One canvas holds the strokes of all samples, in cells of 370 by 176, with room for 4 x 7 = 28
  // of them. It is closed to drawing, since touches here choose a brush.
  const auto board = view().add<app::RenderTextureCanvas>(4 * width, 7 * height);
  board->setPosition(768, top + 3.5 * height);
  board->setDrawable(false);
  for (int i = 0; const app::BrushPreset& preset : app::brushPresets()) {
    // Cells are filled row by row. For i = 5 the column is 1 and the row is 1, so the middle is
    // 768 - 0.5 * 370 = 583 and 170 + 1.5 * 176 = 434.
    const Point middle{768 + (i % 4 - 1.5) * width, top + (i / 4 + 0.5) * height};
    app::BaseBrush brush;
    brush.loadPreset(preset);
    // The index moves on here, after the cell was computed from it. The colours repeat after six
    // samples.
    brush.color = crayons[i++ % std::size(crayons)];
    // The limit keeps thick strokes within their cell. It applies to this sample's brush alone,
    // because a tap loads the preset anew.
    brush.setSize(std::min(brush.size(), 80.0));
    std::vector<Point> wave;
    // The 21 points span about 6.7 radians, a little more than one full wave. The 18 units upwards
    // leave room for the name below.
    for (double x = -150; x <= 150; x += 15) wave.push_back(middle + Point{x, 28 * std::sin(x / 45) - 18});
    board->drawPointsDirectly(wave, brush);
    addLabel(std::string(preset.name), middle + Point{0, 66}, 26);

    const auto area = lib::newTouchArea(view(), Bounds::around(middle, {width, height}));
    // `preset` is captured by reference, so the list behind app::brushPresets() must outlive these
    // listeners. The colour is copied, as the sample's brush ends with the loop body.
    area->listen<TouchEvent>([this, taken, &preset, color = brush.color](TouchEvent& touch) {
      if (touch.phase != TouchPhase::began) return true;
      sndMgr->tap();
      taken->loadPreset(preset);
      taken->color = color;
      return true;
    });
  }
}

void ShapesScene::onCreate() {
  addWall(view(), "large/1060");
  addSheet();
  addPictures();
  addTiles();
  addWay("back", "toolkit_painting", 90);
  addWay("next", "toolkit_fills", 1446);
  app::Loading::destroy();
}

namespace {

/// Collects the points of a stroke, and shows what can be made of the shape that they enclose.
class ShapeSheet : public app::BaseCanvas {
 public:
  // The sheet has two brushes: the one set here follows the finger, while pen_ draws the results.
  ShapeSheet() : BaseCanvas(1300, 900) {
    setBrush(std::make_shared<app::BaseBrush>());
    brush()->setSize(30);
    pen_.setSize(8);
  }

 private:
  void onDrawBegan(Point) override { points_.clear(); }
  // Stored in the sheet's own coordinates, because the results are added as its children.
  void onDraw(Point content) override { points_.push_back(toLocal(content)); }
  void onDrawRelease(Point) override {
    // The results of the last stroke stay until the next one is released. Before the first release
    // there are none.
    if (shown_) shown_->remove();
    shown_ = add<Group>();
    const lib::Polygon shape(simplify(points_, 6));
    for (int i = 0; const lib::Polygon& piece : shape.splitConvex())
      if (const auto mesh = app::MeshUtility::create(piece)) {
        // The colour index advances only for pieces that gave a mesh.
        mesh->setColor(crayons[i++ % std::size(crayons)]);
        mesh->setAlpha(0.5);
        shown_->insert(mesh);
      }
    // The convex pieces are already shown at this point. A shape that is not legal gets neither
    // lines nor centre.
    if (!shape.isLegal()) return;
    // The hull is computed from the ring before ensureLastPoint is applied to either of them.
    lib::Ring ring = shape.vertices(), hull = lib::jarvis(ring);
    lib::ensureLastPoint(ring);
    lib::ensureLastPoint(hull);
    const lib::Offset offset({ring});
    // One distance can yield several rings, since a shape with a thin waist falls apart when it is
    // narrowed, or none if nothing remains. drawLine takes its colour from the sign: crayons[0]
    // for -40, crayons[3] for 40, and ink for the hull, which passes 0.
    for (const double distance : {-40, 40})
      for (const lib::Ring& edge : offset.offset(distance)) drawLine(app::createContourMesh(edge, 2, pen_), distance);
    drawLine(app::createDottedMesh(hull, 2, pen_), 0);
    shown_->add<Circle>(shape.centroid().x, shape.centroid().y, 12)->setColor(ink);
  }
  void drawLine(const std::shared_ptr<Mesh>& line, double distance) {
    line->setColor(distance < 0 ? crayons[0] : distance > 0 ? crayons[3] : ink);
    shown_->insert(line);
  }

  app::BaseBrush pen_ = app::defaultDottedLineBrush();
  std::vector<Point> points_;
  std::shared_ptr<Group> shown_;
};

}  // namespace

void ShapesScene::addSheet() {
  const auto frame = view().add<Rectangle>(768, 650, 1300, 900);
  frame->setStroke(6, {0.95f, 0.72f, 0.29f});
  const auto sheet = view().add<ShapeSheet>();
  sheet->name = "sheet";
  sheet->setPosition(768, 650);
  addLabel("Draw a shape: convex pieces, centre, hull (dashed), 40 units wider and narrower", {768, 1140});
}

void ShapesScene::addPictures() {
  for (double x = 200; const char* kind : {"hair", "horn", "nose", "glasses", "beard"}) {
    const std::string path = std::string("assets/thumbnails/") + kind + "/1_large.png";
    const auto picture = lib::app().images->newImageRect(view(), path);
    picture->name = kind;
    picture->setPosition(x, 1330);
    x += 284;
    lib::zoomObject(*picture, {250, 230});
    // The outline is made once, when the picture has its final place and scale, and then moves
    // into the listener, which keeps it.
    picture->listen<TouchEvent>([outline = app::Poly::createByImage(path, picture.get())](TouchEvent& touch) {
      if (touch.phase != TouchPhase::began || !outline.contains(touch.point())) return false;
      outline.debugDrawMesh();
      outline.debugDraw();
      return true;
    });
  }
  addLabel("Touch a picture: its outline", {768, 1480});
}

void ShapesScene::addTiles() {
  const auto board = view().add<Group>();
  board->name = "tiles";
  board->setPosition(768, 1730);
  // Tiles of 65 on 1300 by 390 make 20 columns and 6 rows.
  const auto map = std::make_shared<lib::Map>(*board, Point{}, Size{1300, 390}, Size{65, 65});
  // The board is captured as a plain pointer because its own listener holds `show`; a shared
  // pointer would close a circle.
  const auto show = [map, board = board.get()] {
    board->clear();
    std::vector<bool> solid;
    for (int row = 1; row <= map->rows(); ++row)
      for (int column = 1; column <= map->columns(); ++column) {
        const Point at = map->getLocalPositionInMapCoordinate({row, column});
        solid.push_back(*map->getValueInMapCoordinate({row, column}) > 0);
        board->add<Rectangle>(at.x, at.y, 61, 61)->setColor(solid.back() ? crayons[1] : Color{0.9f, 0.88f, 0.84f});
      }
    auto edge = lib::getBlobOutlinePoints(solid, map->columns());
    // Without a solid tile there is no outline, and front() below needs at least one corner.
    if (edge.empty()) return;
    // Corners come in whole tiles from the top left, while the board's origin is its middle.
    // Corner (3, 2) becomes (195 - 650, 130 - 195) = (-455, -65).
    for (Point& corner : edge) corner = Point{corner.x * 65 - 650, corner.y * 65 - 195};
    // The first corner is repeated to close the line.
    edge.push_back(edge.front());
    auto brush = app::defaultDottedLineBrush();
    brush.color = crayons[0];
    brush.setSize(10);
    board->insert(app::createContourMesh(edge, 3, brush));
  };
  board->listen<TouchEvent>([map, show](TouchEvent& touch) {
    const auto tile = map->getMapCoordinateInPosition(touch.point());
    // The value flips between 0 and 1, and a missing one counts as 0. The order of the tests
    // matters: the map is changed only when a touch begins, and the board is redrawn only if the
    // map reports success.
    if (touch.phase == TouchPhase::began &&
        map->setValueInMapCoordinate(tile, 1 - map->getValueInMapCoordinate(tile).value_or(0)))
      show();
    return true;
  });
  show();
  addLabel("Touch tiles: the outline of the first blob", {768, 1965});
}

}  // namespace scenes
