#include "lib/app.hpp"

#include "engine/core/calls.hpp"
#include "engine/run.hpp"
#include "lib/graphics/images.hpp"
#include "lib/graphics/shader.hpp"
#include "lib/graphics/texture_cache.hpp"
#include "lib/media/sounds.hpp"

namespace lib {

// Not there yet: whoever brings one replaces its line by the include and makes the member below.
class TouchManager {};
struct Config {};

namespace {
App* theApp = nullptr;
}

App::App()
    : images(std::make_unique<Images>()),
      textures(std::make_unique<TextureCache>()),
      sounds(std::make_unique<SoundList>(commonSounds(), screenSounds())) {
  if (theApp) throw engine::Error("There is an app already");
  theApp = this;
  shader::define(*engine::run().effects);
}

App::~App() { theApp = nullptr; }

App& app() {
  if (!theApp) throw engine::Error("There is no app");
  return *theApp;
}

}  // namespace lib
