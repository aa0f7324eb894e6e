#include "app_fixture.hpp"
#include "lib/graphics/images.hpp"
#include "lib/graphics/texture_cache.hpp"

namespace pictures_cache_test {

struct PictureCache : AppFixture {
  int textures() const { return run.textures->totals().textures; }
  const std::string star = "assets/psd/show/images/star-full.png", dot = "assets/psd/select/images/dian1.png";
};

TEST_F(PictureCache, LetsGoOfItsOwnHoldAlone) {
  const int before = textures();
  app.textures->preload({star, dot, "assets/nothing.png"});
  EXPECT_EQ(textures(), before + 2);
  const auto shown = app.images->newImageRect(*run.stage, star);
  app.textures->clearTextures();
  EXPECT_EQ(textures(), before + 1);
  EXPECT_EQ(shown->texture()->file(), star);
  EXPECT_THROW(app.images->newImageRect(*run.stage, "assets/nothing.png"), engine::Error);
}

TEST_F(PictureCache, KeepsASheetApartFromTheTextures) {
  const auto smile = app.images->getSheet("assets/images/sprite/smile.png", "assets/images/sprite/sheet/smile.json");
  app.textures->addSheet("smile", {smile, {{"burst", 2}}});
  const lib::NamedSheet* held = app.textures->getSheet("smile");
  EXPECT_EQ(engine::Sprite(held->sheet, held->frameIndex.at("burst")).width(), 325);
  app.textures->preload({star});
  app.textures->clearSheets();
  EXPECT_EQ(app.textures->getSheet("smile"), nullptr);
  EXPECT_NE(app.textures->getTexture(star), nullptr);
}

}  // namespace pictures_cache_test
