#include "lib/graphics/shader.hpp"

#include <algorithm>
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
  using namespace lib::shader;
  constexpr Pixel clear{}, red{255, 0, 0, 255}, blue{0, 0, 255, 255}, white{255, 255, 255, 255}, black{0, 0, 0, 255};
  run.effects->define(aura());
  const struct {
    const char *effect, *parameter;
    double value, x, y;
    Pixel wanted;
  } cases[] = {
      {filters::circle, "softness", 0, 1, 50, white},
      {filters::circle, "softness", 0.1, 4, 50, {115, 115, 115, 115}},
      {filters::circle, "softness", 0.1, 10, 10, clear},
      {filters::hole, "radius", 0.3, 25, 50, clear},
      {filters::hole, "radius", 0.3, 15, 50, red},
      {filters::hole, "radius", -0.01, 49, 50, red},
      {filters::fast_blur, "widthOffset", 0, 49, 50, {0, 0, 0, 77}},
      {filters::fast_blur, "widthOffset", 4, 52, 50, {0, 0, 0, 30}},
      {filters::outline, "outlineWidth", 8, 25, 50, red},
      {filters::outline, "outlineWidth", 8, 52, 50, {102, 102, 102, 77}},
      {filters::outline, "outlineWidth", 8, 56, 50, clear},
      {filters::liquid, "", 0, 25, 50, {89, 176, 224, 255}},
      {filters::liquid, "", 0, 75, 50, clear},
      {filters::blur, "", 0, 25, 50, red},
      {filters::blur, "", 0, 51, 50, {51, 0, 0, 51}},
      {filters::dropshadow, "", 0, 25, 50, red},
      {filters::dropshadow, "", 0, 51, 50, {0, 0, 0, 29}},
      {filters::shadow, "", 0, 25, 50, red},
      {filters::shadow, "", 0, 55, 50, {0, 0, 0, 128}},
      {filters::test, "", 0, 60, 50, clear},
      {filters::color, "g", 0, 25, 50, {255, 0, 255, 255}},
      {filters::color, "a", 0.4, 25, 50, {102, 102, 102, 102}},
      {filters::color, "g", 0, 75, 50, clear},
      {filters::tint, "", 0, 25, 50, white},
      {filters::color_ignore, "", 0, 25, 50, red},
      {filters::clamp_to_border, "", 0, 30, 50, red},
      {filters::clamp_to_border, "", 0, 32, 50, clear},
      {filters::clamp_to_border, "", 0, 20, 95, clear},
      {filters::resize_bi_linear, "scale_x", 0, 49, 50, red},
      {filters::resize_bi_linear, "scale_x", 1, 20, 50, red},
      {filters::resize_bi_linear, "scale_x", 1, 30, 50, clear},
      {filters::resize_bell, "", 0, 10, 50, red},
      {filters::resize_bell, "", 0, 40, 50, {128, 0, 0, 128}},  // its copies lie at 20, 60 and 100
      {filters::reflection, "waterLevel", 0.6, 20, 40, red},
      {filters::reflection, "waterLevel", 0.6, 20, 70, {254, 0, 0, 255}},
      {filters::reflection, "waterLevel", 0.4, 20, 70, {204, 0, 0, 255}},
      {filters::dynamic_neon_circle, "", 0, 50, 50, {5, 4, 1, 255}},
      {filters::loading1, "", 0, 5, 95, black},
      {filters::crunchy_gradient, "color_r", 1, 5, 50, clear},
      {filters::snow, "", 0, 99, 99, clear},
      {filters::snow1, "", 0, 1, 1, clear},
      {composites::texture_ignore, "scaleY", 1, 25, 30, blue},
      {composites::texture_ignore, "scaleY", 1, 75, 30, clear},
      {composites::texture_ignore, "scaleY", 2, 25, 60, blue},
      {composites::eraser, "scaleY", 1, 25, 30, clear},
      {composites::eraser, "scaleY", 1, 25, 70, red},
      {composites::alpha_mask, "", 0, 25, 30, blue},
      {composites::alpha_mask, "", 0, 25, 70, black},
      {composites::dual_texture_wipe, "textureMix", 1.2, 25, 70, red},
      {composites::dual_texture_wipe, "textureMix", 0.25, 25, 30, {126, 0, 129, 255}},
      {composites::dual_texture_wipe, "textureMix", 0.25, 75, 30, blue},
      {composites::test, "", 0, 25, 30, black},
      {composites::test, "", 0, 55, 70, {0, 0, 0, 67}},
      {"filter.custom.aura", "", 0, 25, 50, red},
      {"filter.custom.aura", "", 0, 51, 50, {102, 179, 77, 0}},
  };
  for (const auto& [effect, parameter, value, x, y, wanted] : cases) {
    SCOPED_TRACE(effect);
    square->setFill(first, std::string_view(effect).starts_with("composite") ? second : nullptr);
    lib::shader::apply(*square, effect, {{parameter, value}});
    ASSERT_TRUE(square->effect());
    expectAt(x, y, wanted);
  }
  EXPECT_EQ(definitions().size(), 28u);
}

TEST_F(ShaderTest, OneGreenBecomesClear) {
  square->setColor({1, 1, 1});
  square->setFill(run.textures->make({1, 1, {101, 164, 60, 255}}));
  square->setEffect(lib::shader::filters::color_ignore);
  expectAt(50, 50, {});
  square->setFill(run.textures->make({1, 1, {101, 166, 60, 255}}));
  square->setEffect(lib::shader::filters::color_ignore);
  expectAt(50, 50, {101, 166, 60, 255});
}

TEST_F(ShaderTest, AnimatedEffectsDrawSomethingAtAnyTime) {
  using namespace lib::shader;
  for (const char* effect :
       {filters::dynamic_neon_circle, filters::loading1, filters::crunchy_gradient, filters::snow, filters::snow1}) {
    SCOPED_TRACE(effect);
    square->setFill(nullptr);
    square->setEffect(effect);
    for (int i = 0; i < 3; ++i) {
      run.frame(700);
      const auto pixels = run.renderer->picture(*square, {0, 0, 100, 100}, 1).pixels;
      EXPECT_GT(std::ranges::max(pixels), 90);
      EXPECT_GT(std::ranges::count_if(pixels, [](auto value) { return value < 30; }), 100);
    }
  }
}

TEST_F(ShaderTest, TheColorOfASelectionChangesEverySecond) {
  square->setEffect(lib::shader::filters::time_dependent_color);
  run.frame(500);
  for (Pixel wanted : {Pixel{102, 102, 102, 77}, {51, 255, 51, 77}, {40, 213, 213, 77}, {102, 102, 102, 77}}) {
    expectAt(50, 50, wanted);
    run.frame(1000);
  }
}

}  // namespace
