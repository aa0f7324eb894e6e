// What the effects of levels cost in each frame.

#include "bench.hpp"
#include "engine/physics/physics.hpp"
#include "levels/actions/liquid.hpp"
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
  // 500 new particles a second that live for 2000 ms make 1000 in the air, the number in the
  // figure's name.
  drops->rate = 500;
  drops->origin = {768, 1500};
  const auto play = [&] { drops->update(1000 / engine::Run::framesPerSecond); };
  // The warm-up has to outlast one life, so that as many particles end as begin. At 60 steps a
  // second, 130 steps are about 2170 ms.
  for (int i = 0; i < 130; ++i) play();
  return bench::frameTime(run, play);
}

/// A step of the physics while 400 drops slosh in a basin.
FIGURE(liquid_400_ms, "ms") {
  engine::Run run(bench::tablet());
  const lib::App app;
  lib::Context host;
  run.physics->start();
  const auto basin = run.stage->add<engine::Rectangle>(768, 1800, 1000, 100);
  // The points count from the middle of the rectangle. The first shape is the floor, as large as
  // the rectangle itself; the other two are walls that rise 900 above its middle and leave a gap
  // 1000 wide.
  run.physics->addBody(*basin, engine::BodyKind::fixed,
                       {{.shape = {{-500, -50}, {500, -50}, {500, 50}, {-500, 50}}},
                        {.shape = {{-600, -900}, {-500, -900}, {-500, 50}, {-600, 50}}},
                        {.shape = {{500, -900}, {600, -900}, {600, 50}, {500, 50}}}});
  levels::LoaderManager manager(*run.stage);
  levels::LevelActionContext context(host, manager, *run.stage);
  levels::Liquid liquid(context, *basin);
  liquid.pour({400, 800, 1100, 1300});
  // With fewer drops the step would be cheaper and the figure would look better than it is.
  if (liquid.count() != levels::Liquid::mostDrops) throw engine::Error("There are too few drops");
  bench::frames(run, 60);
  // `step` gets a point in time and not a duration, so the clock goes on from the run's own. No
  // frame is played from here on, which keeps drawing out of the figure.
  double now = run.now;
  return bench::medianTime([&] { run.physics->step(now += 1000 / engine::Run::framesPerSecond); });
}
