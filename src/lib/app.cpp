#include "lib/app.hpp"

#include "engine/core/calls.hpp"
#include "engine/display/object.hpp"
#include "engine/graphics/fonts.hpp"
#include "engine/run.hpp"
#include "engine/scene/scenes.hpp"
#include "lib/graphics/images.hpp"
#include "lib/graphics/shader.hpp"
#include "lib/graphics/texture_cache.hpp"
#include "lib/sound/sound_list.hpp"

namespace lib {

namespace {

App* theApp = nullptr;

/// The bottom gets the same inset as the top, so that the box stays centred on the content area.
ScreenBox measureScreen(const engine::Screen& screen) {
  ScreenBox box;
  box.rw = screen.visible.width - screen.leftInset - screen.rightInset;
  box.rh = screen.visible.height - 2 * screen.topInset;
  box.l = screen.origin.x + screen.leftInset;
  box.t = screen.origin.y + screen.topInset;
  box.r = box.l + box.rw;
  box.b = box.t + box.rh;
  box.ratio = screen.ratio;
  return box;
}

}  // namespace

App::App()
    : log({}, config.debug),
      screen(measureScreen(engine::run().screen)),
      images(std::make_unique<Images>()),
      textures(std::make_unique<TextureCache>()),
      sounds(std::make_unique<SoundList>(SoundTable(), SoundTable())) {
  if (theApp) throw engine::Error("There is an app already");
  theApp = this;
  engine::run().fonts->setAppFont(config.font);
  for (auto& effect : shader::definitions()) engine::run().effects->define(std::move(effect));
}

App::~App() {
  // The scenes and display objects go first, because they may use the app while they are removed.
  engine::run().scenes->end();
  engine::run().stage->clear();
  shared_.clear();
  theApp = nullptr;
}

App& app() {
  if (!theApp) throw engine::Error("There is no app");
  return *theApp;
}

}  // namespace lib
