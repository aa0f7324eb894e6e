/*
 * Shows pictures filled with textures in three ways: a star that mixes two of them, windows that
 * cut the middle out of a paper, and hats that mask a random paper with their own shape. The two
 * free functions compute the cut, one as a frame on a sheet and the other as texture coordinates
 * of a mesh. addWindows calls both with the same sizes, so that its two windows end up with the
 * same part of the paper.
 */
#include "fills.hpp"

#include <cmath>

#include "app/character/draw_config.hpp"
#include "app/painting/debug_layer.hpp"
#include "app/painting/material.hpp"
#include "app/painting/poly.hpp"
#include "app/screens/loading.hpp"
#include "engine/graphics/texture.hpp"
#include "engine/run.hpp"
#include "lib/app.hpp"
#include "lib/core/random.hpp"
#include "lib/graphics/display_ext.hpp"
#include "lib/graphics/images.hpp"
#include "lib/graphics/shader.hpp"
#include "wall.hpp"

namespace scenes {

using namespace engine;

// Each side is cut on its own. A picture 1024 long with a frame of 512 leaves a surplus of 512, so
// the frame begins at 256. At 510 the surplus is -2, within the margin, and the sheet counts as
// 520 long with the frame at 4. At 500 the shortage exceeds the margin, so the sheet is exactly
// 512 long and the frame begins at 0.
Sheet createImageSheetFill(TextureRef texture, Size picture, Size frame) {
  /// The sheet's length and the frame's beginning along one side.
  const auto cut = [](double whole, double wanted) {
    constexpr double margin = 8;
    const double surplus = whole - wanted;
    if (surplus > 0) return std::pair{whole, surplus / 2};
    return surplus > -margin ? std::pair{wanted + margin, margin / 2} : std::pair{wanted, 0.0};
  };
  const auto [width, x] = cut(picture.width, frame.width);
  const auto [height, y] = cut(picture.height, frame.height);
  return {std::move(texture), {width, height}, {{x, y, frame.width, frame.height}}};
}

// Half the difference between fill and size is the border left out on each side. With a size of
// 512 and a fill of 1024 the coordinates run from 256 / 1024 = 0.25 to 768 / 1024 = 0.75. A fill
// smaller than the size gives values outside 0 to 1.
std::shared_ptr<Mesh> createQuadMesh(Size size, const TextureRef& texture, Size fill) {
  const std::vector<Point> corners{{size.width, size.height}, {0, size.height}, {0, 0}, {size.width, 0}};
  std::vector<Point> uvs;
  for (const Point corner : corners)
    uvs.push_back({(corner.x + (fill.width - size.width) / 2) / fill.width,
                   (corner.y + (fill.height - size.height) / 2) / fill.height});
  auto mesh = std::make_shared<Mesh>(corners, std::vector<std::uint32_t>{0, 1, 2, 2, 3, 0}, uvs);
  mesh->setFill(texture);
  return mesh;
}

void FillsScene::onCreate() {
  addWall(view(), "large/1060");
  addStar();
  addWindows();
  addHats();
  addWay("back", "toolkit_shapes", 90);
  app::Loading::destroy();
}

void FillsScene::addStar() {
  const std::string folder = "assets/psd/show/images/star-";
  auto& textures = *run().textures;
  const auto star = view().add<Rectangle>(768, 420, 560, 560);
  star->name = "star";
  star->setFill(textures.load(folder + "full.png"), textures.load(folder + "empty.png"));
  lib::shader::apply(*star, lib::shader::composites::dual_texture_wipe, {{"textureMix", 0.5}});
  star->listen<TouchEvent>([&star = *star](TouchEvent& touch) {
    // The local x is measured from the middle of the star, so adding 0.5 maps its left edge to 0
    // and its right edge to 1. With a width of 560, a finger at x = 140 gives 0.75.
    star.setEffectParameter("textureMix", star.toLocal(touch.point()).x / star.width() + 0.5);
    return true;
  });
  addLabel("Move a finger over the star", {768, 730});
}

void FillsScene::addWindows() {
  constexpr Size window{512, 512};
  const std::string file = app::DrawConfig::getTexturePath("large/102");
  const auto canvas = run().textures->makeCanvas(1024, 1024);
  const auto sheet = std::make_shared<Sheet>(createImageSheetFill(canvas, {1024, 1024}, window));
  const auto frame = view().add<Sprite>(sheet, 1);
  frame->setPosition(440, 1050);
  // The sheet above was cut while the canvas was still empty, which works because it needs nothing
  // but sizes. The sprite shares the canvas texture and so shows the paper once render() has run.
  timerMgr.setTimeout(1500, [canvas, file] {
    canvas->list().addImage(file, Size{1024, 1024});
    canvas->render();
  });
  const auto quad = createQuadMesh(window, run().textures->load(file), {1024, 1024});
  quad->setPosition(1096, 1050);
  view().insert(quad);
  for (const double x : {440, 1096}) {
    const auto edge = view().add<Rectangle>(x, 1050, window.width, window.height);
    edge->setFilled(false);
    edge->setStroke(12, {0.95f, 0.72f, 0.29f});
  }
  addLabel("The middle of a paper: on a canvas, after a moment, and on a mesh", {768, 1350});
}

void FillsScene::addHats() {
  const auto lines = std::make_shared<app::DebugLayer>();
  for (double x = 240; const char* hat : {"6", "14", "1", "19"}) {
    const std::string path = "assets/thumbnails/horn/" + std::string(hat) + "_large.png";
    const auto picture = lib::app().images->newImageRect(view(), path);
    picture->name = "hat" + std::string(hat);
    // Read before zoomObject fits the picture, so that cover works with the size as loaded.
    const Size size{picture->width(), picture->height()};
    lib::zoomObject(*picture, {310, 360});
    picture->setPosition(x, 1610);
    x += 352;
    // `form` is taken once, before the first cover(), so each later paper is masked with the
    // original picture and not with an earlier result.
    const auto cover = [this, &picture = *picture, form = picture->texture(), size] {
      constexpr std::string_view papers[] = {"1", "2", "3", "102", "730", "800", "902", "2300", "10001"};
      const std::string paper(papers[lib::randomInt(0, std::size(papers) - 1)]);
      app::setMaskedMaterial(picture, form, app::DrawConfig::getTexturePath("large/" + paper), size.width, size.height);
    };
    cover();
    const auto outline = app::Poly::createByImage(path, picture.get());
    // The listener belongs to the picture and therefore holds it by reference; a shared pointer
    // would make the picture keep itself alive. A touch beside the outline returns false and
    // remains open to others.
    picture->listen<TouchEvent>([=, this, &picture = *picture](TouchEvent& touch) {
      if (touch.phase != TouchPhase::began || !outline.contains(touch.point())) return false;
      sndMgr->tap();
      cover();
      lines->draw(outline.contour(), 8, 4, picture.toContentMatrix());
      return true;
    });
  }
  // Inserted after the hats, so that the outlines lie above them.
  view().insert(lines);
  addLabel("Touch a hat: another paper, and its outline step by step", {768, 1850});
}

}  // namespace scenes
