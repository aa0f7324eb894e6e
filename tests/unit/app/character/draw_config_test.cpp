/*
 * Checks the settings for drawing characters against the assets and against fixed sample values.
 * The first test gathers the paths of what is on offer and looks them up among the resources; the
 * second covers the scale rules for parts and for the whole role.
 */
#include "app/character/draw_config.hpp"

#include "app/painting/presets.hpp"
#include "app_fixture.hpp"
#include "engine/display/shapes.hpp"
#include "engine/files/files.hpp"

namespace {

using app::DrawConfig;
using app::PartType;
using DrawConfigTest = AppFixture;

TEST_F(DrawConfigTest, WhatItOffersIsAmongTheAssets) {
  const auto& config = app::drawConfig();
  std::vector<std::string> files{DrawConfig::getDefaultTexturePath()};
  for (auto part : {config.getDefaultRole(), *config.getDefaultComponent(PartType::face)})
    files.push_back("assets/spine/shape/" + part + "/export/skeleton.json");
  for (auto id : DrawConfig::fillColors())
    for (std::string size : {"large/", "thumbnail/"}) files.push_back(DrawConfig::getTexturePath(size.append(id)));
  for (auto& pen : DrawConfig::colors())
    files.push_back("assets/images/scene/draw/brush_menu/" + std::string(pen.filename));
  for (auto& brush : DrawConfig::brushes) {
    files.push_back("assets/images/scene/draw/buttons/" + std::string(brush.filename));
    EXPECT_NO_THROW(app::brushPreset(brush.preset));
  }
  for (auto& file : files) EXPECT_TRUE(run.files->exists(file, engine::Directory::resource)) << file;
  EXPECT_FALSE(config.getDefaultComponent(PartType::leg));
}

TEST_F(DrawConfigTest, ScalesFollowTypePartAndScreen) {
  using Range = app::ScaleRange;
  // The parentheses around Range{...} keep its comma from splitting the macro's arguments.
  EXPECT_EQ(DrawConfig::getComponentScaleRange(PartType::eye, "eye/5630_r"), (Range{0.5, 0.5}));
  EXPECT_EQ(DrawConfig::getComponentScaleRange(PartType::eye, "eye/15630_r"), (Range{0.3, 1}));
  EXPECT_EQ(DrawConfig::getComponentScaleRange(PartType::hand, "roles1/princess"), (Range{0.5, 0.5}));
  EXPECT_EQ(DrawConfig::getComponentScaleRange(PartType::face, "headGroup/custom"), (Range{0.5, 0.5}));

  EXPECT_EQ(DrawConfig::getCustomComponentScaleValue({2160, 994}, PartType::face), 0.5);
  EXPECT_EQ(DrawConfig::getCustomComponentScaleValue({500, 500}, PartType::face), 1);
  EXPECT_EQ(DrawConfig::getCustomComponentScaleValue({5000, 500}, PartType::hat), 1);

  // The samples fit height / 2048 held between 1 and 1.33: 1900 is raised to 1, 2400 gives
  // 1.171875, and 3000 would give about 1.46.
  for (auto [height, scale] : {std::pair{1900.0, 1.0}, {2400, 1.171875}, {3000, 1.33}}) {
    // Must be set before DrawConfig() is made, which works out roleScale from it.
    app.screen.rh = height;
    EXPECT_EQ(DrawConfig().roleScale, scale);
  }
}

}  // namespace
