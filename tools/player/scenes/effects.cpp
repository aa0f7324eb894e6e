/*
 * Lays out one tile for each shader effect and moves the parameters of them all from a single
 * frame listener. The tiles share one canvas picture, and the composite effects also get a second,
 * repeating texture. The effect has to be set on a shape before the listener runs, because swing()
 * reads the parameter list from there. The view owns the listener, so the movement ends with the
 * view.
 */
#include "effects.hpp"

#include <algorithm>
#include <cmath>
#include <numeric>

#include "engine/display/text.hpp"
#include "engine/graphics/texture.hpp"
#include "engine/run.hpp"
#include "engine/touch/touch.hpp"
#include "lib/graphics/shader.hpp"

namespace scenes {
namespace {

using namespace engine;

// Size of the canvas as well as of the tiles, so the picture fills a tile without being stretched.
constexpr double side = 240;

/// Draws a friend on a hill. The hill has the one green that `color_ignore` makes clear.
TextureRef drawPicture() {
  const auto picture = run().textures->makeCanvas(side, side);
  // The origin is the middle of the canvas, which reaches from -120 to 120. The circle's top lies
  // at y = 50, so only its upper cap shows as a hill.
  picture->list().add<Circle>(0, 200, 150)->setColor({101 / 255.0f, 164 / 255.0f, 60 / 255.0f});
  picture->list().addImage("assets/course/5/thumb.png", Size{170, 190})->setPosition(0, -15);
  picture->render();
  return picture;
}

/// How far a parameter swings. The others go from 0 to twice their initial value.
constexpr struct {
  std::string_view parameter;
  double from, to;
} swings[] = {{"softness", 0, 0.5},
              {"radius", 0, 0.45},
              {"widthOffset", 0, 5},
              {"heightOffset", 0, 5},
              {"grey", 0.3, 0.9},
              {"outlineWidth", 2, 12},
              {"r", 0, 1},
              {"g", 0.4, 1},
              {"b", 0, 0.6},
              {"a", 0.5, 1},
              {"waterLevel", 0.2, 0.9},
              {"scale_x", -0.4, 0.8},
              {"scale_y", -0.4, 0.8},
              {"textureMix", -0.2, 1.2},
              {"scaleX", 1, 3},
              {"scaleY", 1, 3},
              {"color_r", 0.4, 1},
              {"color_g", 0, 0.6},
              {"color_b", 0.2, 0.8},
              {"color_alpha", 0.7, 1}};

// Moves each parameter along a sine around the middle of its range: outlineWidth, from 2 to 12,
// becomes 7 + 5 * sin. One that is not in the table and starts at 1 goes from 0 to 2, and one that
// starts at 0 stays there. The index shifts the phase, so the parameters of one effect don't move
// in step.
void swing(Shape& shape, double seconds) {
  for (const auto& parameter : shape.effect()->parameters) {
    const auto found = std::ranges::find(swings, parameter.name, [](auto& swing) { return swing.parameter; });
    const double from = found == std::end(swings) ? 0 : found->from;
    const double to = found == std::end(swings) ? 2 * parameter.initial : found->to;
    shape.setEffectParameter(parameter.name,
                             std::midpoint(from, to) + (to - from) / 2 * std::sin(seconds + parameter.index));
  }
}

}  // namespace

void EffectsScene::create(const std::any&) {
  const Screen& screen = run().screen;
  view().add<Rectangle>(768, 1024, screen.visible.width, screen.visible.height)->setColor({0.42f, 0.6f, 0.75f});
  const auto back = view().add<Text>("Effects", 768, 90, Font::app, 90);
  back->name = "back";
  back->listen<TouchEvent>([](TouchEvent& touch) {
    if (touch.phase == TouchPhase::ended) run().scenes->go("engine");
    return true;
  });

  const TextureRef picture = drawPicture();
  const TextureRef paper =
      run().textures->load("assets/images/textures/large/102.jpg", Directory::resource, Wrap::repeat);
  const TextureRef stars = run().textures->load("assets/images/brushes/brush13.png", Directory::resource, Wrap::repeat);
  std::vector<std::shared_ptr<Shape>> shapes;
  for (const EffectDefinition& effect : lib::shader::definitions()) {
    const auto tile = view().add<Group>();
    tile->name = effect.category + "." + effect.name;
    // The number of shapes so far is the index of this tile, five to a row. Index 6 gives column 1
    // and row 1, so (468, 600). The division by 5 must stay a whole-number one, or the rows would
    // slope.
    tile->setPosition(168 + shapes.size() % 5 * 300.0, 290 + shapes.size() / 5 * 310.0);
    const auto shape = tile->add<Rectangle>(0, 0, side, side);
    const auto& second = effect.name == "eraser" ? stars : paper;
    // Effects outside the composite category take a single texture, so their second one stays
    // null.
    shape->setFill(picture, effect.category == "composite" ? second : nullptr);
    shape->setEffect(effect.category + ".custom." + effect.name);
    tile->add<Text>(effect.name, 0, side / 2 + 22, Font::app, 30);
    shapes.push_back(shape);
  }
  // The listener holds its own copy of the pointers, since the vector ends with this method. Frame
  // times are in milliseconds.
  view().own(run().events.listen<FrameEvent>([shapes](FrameEvent& frame) {
    for (const auto& shape : shapes) swing(*shape, frame.time / 1000);
  }));
}

}  // namespace scenes
