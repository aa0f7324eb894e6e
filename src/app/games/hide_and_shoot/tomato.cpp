/*
 * Creates the pictures for throws and landings in one shared group. A tomato is left to its
 * caller, while a splash runs through its two transitions and then removes itself.
 */
#include "app/games/hide_and_shoot/tomato.hpp"

#include "app/games/hide_and_shoot/sounds.hpp"
#include "engine/graphics/texture.hpp"
#include "engine/run.hpp"
#include "lib/app.hpp"
#include "lib/core/random.hpp"
#include "lib/graphics/images.hpp"

namespace app::hide_and_shoot {
namespace {

constexpr const char* tomatoFile = "assets/images/scene/game/tomato.png";
constexpr const char* juiceFile = "assets/images/scene/game/tomato_juice2.png";

}  // namespace

// Both textures are loaded here from the same paths that add and splash use, and are held as long
// as this object lives.
Tomatoes::Tomatoes(lib::Context& ctx, engine::Group& shootGroup)
    : ctx_(ctx),
      shootGroup_(shootGroup),
      tomato_(engine::run().textures->load(tomatoFile)),
      juice_(engine::run().textures->load(juiceFile)) {}

std::shared_ptr<engine::Image> Tomatoes::add(engine::Point position, double scale) const {
  const auto tomato = lib::app().images->newImageRect(shootGroup_, tomatoFile);
  tomato->name = "tomato";
  tomato->setPosition(position);
  tomato->setScale(scale);
  return tomato;
}

// The fade waits until the growth is over, so a splash lives for 200 ms plus fadeTime: 600 ms for
// a fadeTime of 400, and 5200 for 5000.
void Tomatoes::splash(engine::Point position, double scale, double fadeTime) const {
  constexpr double growTime = 200;
  const auto splash = lib::app().images->newImageRect(shootGroup_, juiceFile);
  splash->name = "splash";
  splash->setPosition(position);
  splash->setRotation(lib::randomInt(0, 360));
  splash->setScale(0.01);
  playSound("tomato");
  ctx_.transMgr.to(*splash, {.time = growTime, .easing = engine::Easing::outExpo, .xScale = scale, .yScale = scale});
  // The removal hangs on this transition because it is the later one to end.
  ctx_.transMgr.to(*splash,
                   {.time = fadeTime, .delay = growTime, .alpha = 0, .onComplete = [](auto& gone) { gone.remove(); }});
}

}  // namespace app::hide_and_shoot
