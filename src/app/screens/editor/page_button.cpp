#include "app/screens/editor/page_button.hpp"

#include "lib/app.hpp"
#include "lib/graphics/images.hpp"
#include "lib/touch/button.hpp"

namespace app {

Sliding createButton(lib::Context& ctx, engine::Group& page, const PageButton& options) {
  const auto button = lib::app().images->newImageRect(page, "assets/images/scene/draw/buttons/" + options.image);
  button->name = options.name;
  button->setPosition(options.place);
  lib::Component::add<lib::Button>(*button, {.onPress = [&ctx] { ctx.sndMgr->tap(); }, .onRelease = options.onRelease});
  return {ctx, button, options.wayOut};
}

}  // namespace app
