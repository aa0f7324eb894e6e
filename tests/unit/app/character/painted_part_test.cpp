#include <GLES3/gl3.h>

#include <array>

#include "app/character/paper_surface.hpp"
#include "app/character/spine_container_object.hpp"
#include "app_fixture.hpp"
#include "engine/files/files.hpp"
#include "engine/graphics/renderer.hpp"
#include "lib/graphics/images.hpp"

namespace app {
namespace {

using engine::Point;

/// A drawn head in the middle of the screen, and a blue pen.
struct PaintedPartTest : AppFixture {
  const Point middle{768, 1024};
  std::shared_ptr<BaseBrush> brush = std::make_shared<BaseBrush>();
  std::shared_ptr<SpineContainerObject> head = run.stage->add<SpineContainerObject>("face/1");

  PaintedPartTest()
      : AppFixture({.windowless = true, .width = 96, .height = 128, .seed = 1, .drawsUnseenFrames = true}) {
    head->setPosition(middle);
    brush->color = {0, 0, 1};
    brush->setSize(120);
    head->main().canvas()->setBrush(brush);
    head->main().canvas()->setDrawable(true);
  }
  engine::Picture picture() { return run.renderer->picture(*run.stage, {0, 0, 1536, 2048}, 0.125); }
  /// Whether the window, as the last frame left it, is blue at a point.
  bool showsBlue(Point at) {
    std::array<unsigned char, 4> pixel{};
    glReadPixels(at.x * run.screen.ratio, (2048 - at.y) * run.screen.ratio, 1, 1, GL_RGBA, GL_UNSIGNED_BYTE,
                 pixel.data());
    return pixel[0] < 30 && pixel[2] > 225;
  }
};

TEST_F(PaintedPartTest, PaintCoversThePaperAndNothingElseHoweverThePartStands) {
  const struct {
    double xScale, yScale, rotation;
  } poses[] = {{1, 1, 0}, {0.4, 0.4, -100}, {-1.3, 1.3, 35}};
  brush->loadPreset({.name = "broad", .size = 900, .spacing = 0.2});
  for (const auto [xScale, yScale, rotation] : poses) {
    head->setScale(xScale, yScale);
    head->setRotation(rotation);
    for (PaperSurface* surface : head->surfaces()) surface->setVisible(surface == &head->main());
    head->hideShadow();
    const auto scribble = [&](BrushMode mode) {
      brush->mode = mode;
      down(middle);
      for (double y = -400; y < 2800; y += 400) {
        move({-2500, y});
        move({4000, y + 200});
      }
      up({4000, 2800});
      return picture().pixels;
    };
    const auto before = picture().pixels, after = scribble(BrushMode::draw);
    int spilt = 0, bare = 0, paper = 0;
    for (size_t i = 0; i < before.size(); i += 4) {
      spilt += before[i + 3] == 0 && after[i + 3] > 0;
      paper += before[i + 3] == 255;
      bare += before[i + 3] == 255 && after[i] > 8;
    }
    EXPECT_EQ(spilt, 0);
    EXPECT_EQ(bare, 0);
    EXPECT_GT(paper, 1000);
    EXPECT_TRUE(scribble(BrushMode::erase) == before);
  }
}

TEST_F(PaintedPartTest, TheFrameOfATouchShowsItsStamps) {
  head->setScale(1.5);
  head->setRotation(40);
  brush->loadPreset({.name = "far apart", .size = 100, .spacing = 1.5});
  down(middle + Point{-300, 0});
  move(middle + Point{-100, 0});
  EXPECT_FALSE(showsBlue(middle + Point{-150, 0}));
  move(middle);
  EXPECT_TRUE(showsBlue(middle + Point{-150, 0}));

  run.suspend();  // in the middle of the stroke
  run.resume();
  down(middle + Point{0, 300});
  up(middle + Point{0, 300});
  EXPECT_TRUE(showsBlue(middle + Point{0, 300}));
  EXPECT_TRUE(showsBlue(middle + Point{-150, 0}));
}

TEST_F(PaintedPartTest, AStrokeBeginsWhereTheFingerComesOntoThePaper) {
  const engine::Bounds box = head->main().view()->contentBounds();
  const Point corner{box.xMin + 10, box.yMin + 10};
  tap(corner);
  EXPECT_FALSE(head->main().getPaint());
  drag(corner, middle);
  EXPECT_TRUE(showsBlue(corner + (middle - corner) * 0.8));
}

TEST_F(PaintedPartTest, PicturesOfSeveralScrapsTakeStrokesOnAllOfThem) {
  const auto files = app.images->getImagesPathByPattern("/images/body-");  // buttons, wings, collars
  ASSERT_GT(files.size(), 20u);
  for (size_t i = 0; i < files.size(); i += 3) {
    const auto drawn = engine::readPicture(run.files->path(files[i], engine::Directory::resource)).value();
    const Poly outline = Poly::createByImage(files[i], nullptr);
    int paper = 0, taken = 0;
    for (int y = 0; y < drawn.height; y += 4)
      for (int x = 0; x < drawn.width; x += 4) {
        if (drawn.pixels[(y * drawn.width + x) * 4 + 3] < 255) continue;
        ++paper;
        taken += outline.contains({x + 0.5 - drawn.width / 2.0, y + 0.5 - drawn.height / 2.0});
      }
    EXPECT_GT(taken, 0.75 * paper) << files[i];
  }
}

}  // namespace
}  // namespace app
