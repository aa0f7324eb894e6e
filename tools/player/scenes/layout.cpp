/*
 * Builds a screen from the layout that the scene's parameter names, then walks through its objects
 * to mark placeholders and to apply masks.
 */
#include "layout.hpp"

#include "app/layout/psd_ui_manager.hpp"
#include "app/screens/loading.hpp"
#include "engine/display/text.hpp"
#include "lib/app.hpp"
#include "lib/graphics/display_ext.hpp"
#include "lib/graphics/images.hpp"

namespace scenes {
namespace {

void markPlaceholder(engine::DisplayObject& place) {
  const app::LayoutElement& element = app::infoOf(place);
  // The cast to a reference throws std::bad_cast if a placeholder is not a group.
  auto& group = dynamic_cast<engine::Group&>(place);
  const auto frame = group.add<engine::Rectangle>(0, 0, element.width, element.height);
  frame->setColor({1, 1, 1, 0.35});
  frame->setStroke(6, {0.9, 0.34, 0.18});
  const auto name = group.add<engine::Text>(element.key, 0, 0, engine::Font::app, 48);
  name->setColor({0.54, 0.29, 0.17});
}

}  // namespace

void LayoutScene::onCreate() {
  lib::addFullScreenBackground(view(), "assets/psd/loading/images/bg.jpg");
  const app::PsdUiManager ui(*this, view(), info, true);
  lib::allChildren(*ui.getLayout(), [&](engine::DisplayObject& object) {
    // This test comes before infoOf, which is asked only about objects that carry layout data.
    if (!object.findData<app::LayoutInfo>()) return;
    if (app::infoOf(object).setting.isOn("placeholder")) markPlaceholder(object);
    const std::string mask = ui.getImagePath() + object.name + "_mask.png";
    // A mask is found by its name alone: an object "photo" is masked if the layout's image folder
    // has photo_mask.png.
    if (lib::app().images->getImageInfo(mask)) app::groupMask(*object.parent(), object, mask);
  });
  app::Loading::destroy();
}

}  // namespace scenes
