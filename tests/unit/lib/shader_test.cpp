#include "lib/graphics/shader.hpp"

#include <array>

#include "app_fixture.hpp"
#include "engine/display/shapes.hpp"
#include "engine/graphics/renderer.hpp"
#include "engine/graphics/texture.hpp"

namespace {

/// A square of 100 units. Its first paint is red on the left and clear on the right; its second one is blue at the top
/// and clear below.
struct ShaderTest : AppFixture {
  using Pixel = std::array<int, 4>;
  std::shared_ptr<engine::Rectangle> square = run.stage->add<engine::Rectangle>(50, 50, 100, 100);
  engine::TextureRef first = half(0, false), second = half(2, true);

  engine::TextureRef half(int channel, bool top) {
    engine::Picture picture{100, 100, std::vector<unsigned char>(40000)};
    for (int i = 0; i < 10000; ++i)
      if ((top ? i / 100 : i % 100) < 50) picture.pixels[4 * i + channel] = picture.pixels[4 * i + 3] = 255;
    return run.textures->make(picture, engine::Wrap::repeat);
  }
  void expectAt(double x, double y, Pixel wanted) {
    const auto pixel = run.renderer->picture(*square, {x, y, x + 1, y + 1}, 1).pixels;
    for (int i = 0; i < 4; ++i) EXPECT_NEAR(pixel[i], wanted[i], 2) << "at " << x << ", " << y << ", channel " << i;
  }
};

TEST_F(ShaderTest, EffectsShowWhatTheyPromise) {
  namespace shader = lib::shader;
  constexpr Pixel clear{}, red{255, 0, 0, 255}, blue{0, 0, 255, 255};
  const struct {
    const char *effect, *parameter;
    double value, x, y;
    Pixel wanted;
  } cases[] = {
      {shader::circle, "softness", 0, 1, 50, {255, 255, 255, 255}},
      {shader::circle, "softness", 0.1, 4, 50, {115, 115, 115, 115}},
      {shader::circle, "softness", 0.1, 10, 10, clear},
      {shader::hole, "radius", 0.3, 25, 50, clear},
      {shader::hole, "radius", 0.3, 15, 50, red},
      {shader::hole, "radius", -0.01, 49, 50, red},
      {shader::fast_blur, "widthOffset", 0, 49, 50, {0, 0, 0, 77}},
      {shader::fast_blur, "widthOffset", 4, 52, 50, {0, 0, 0, 30}},
      {shader::outline, "outlineWidth", 8, 25, 50, red},
      {shader::outline, "outlineWidth", 8, 52, 50, {102, 102, 102, 77}},
      {shader::outline, "outlineWidth", 8, 56, 50, clear},
      {shader::texture_ignore, "scaleY", 1, 25, 30, blue},
      {shader::texture_ignore, "scaleY", 1, 75, 30, clear},
      {shader::texture_ignore, "scaleY", 2, 25, 60, blue},
      {shader::eraser, "scaleY", 1, 25, 30, clear},
      {shader::eraser, "scaleY", 1, 25, 70, red},
  };
  for (const auto& [effect, parameter, value, x, y, wanted] : cases) {
    SCOPED_TRACE(effect);
    square->setFill(first, std::string_view(effect).starts_with("composite") ? second : nullptr);
    square->setEffect(effect);
    square->setEffectParameter(parameter, value);
    expectAt(x, y, wanted);
  }
}

TEST_F(ShaderTest, TheColorOfASelectionChangesEverySecond) {
  square->setEffect(lib::shader::time_dependent_color);
  run.frame(500);
  for (Pixel wanted : {Pixel{102, 102, 102, 77}, {51, 255, 51, 77}, {40, 213, 213, 77}, {102, 102, 102, 77}}) {
    expectAt(50, 50, wanted);
    run.frame(1000);
  }
}

}  // namespace
