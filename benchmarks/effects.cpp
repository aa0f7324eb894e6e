// What the effects of levels cost in each frame.

#include "bench.hpp"
#include "lib/app.hpp"
#include "lib/graphics/particles.hpp"

/// A frame with a thousand particles in the air, of which 500 begin and end in every second.
FIGURE(particles_1000_ms, "ms") {
  engine::Run run(bench::tablet());
  const lib::App app;
  const auto drops =
      run.stage->add<lib::Particles>(lib::ParticleType{.pictures = {"assets/images/scene/particle/water_ps1.png"},
                                                       .life = 2000,
                                                       .speed = 1200,
                                                       .directionSpread = 40,
                                                       .weight = 1,
                                                       .rotationSpread = 25,
                                                       .scale = 0.1,
                                                       .growth = 0.2},
                                     1000);
  drops->rate = 500;
  drops->origin = {768, 1500};
  const auto play = [&] { drops->update(1000 / engine::Run::framesPerSecond); };
  for (int i = 0; i < 130; ++i) play();
  return bench::frameTime(run, play);
}
