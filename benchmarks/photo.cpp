// How soon the editor shows a photo that was chosen from the library.

#include "app/screens/editor/editor_sounds.hpp"
#include "app/screens/editor/photo/capture_manager.hpp"
#include "app/sounds.hpp"
#include "bench.hpp"
#include "engine/device/device.hpp"
#include "engine/touch/touch.hpp"
#include "lib/app.hpp"
#include "photos.hpp"
#include "player/find.hpp"

/// By the clock on the wall, from the choice of a 12-megapixel JPEG file to the first frame that shows it. The photo
/// was taken upright, so it has to be turned, and its grain makes the file as large as a phone's.
FIGURE(photo_open_ms, "ms") {
  engine::Run run(bench::tablet());
  lib::App app;
  app::setUpSounds();
  lib::Context ctx;
  ctx.sndMgr = std::make_unique<app::EditorSounds>();

  engine::Picture photo = fourColours(4032, 3024);
  for (size_t i = 0; i < photo.pixels.size(); i += 4) {
    const int grain = run.random() % 16;
    for (size_t c = i; c < i + 3; ++c) photo.pixels[c] = photo.pixels[c] / 2 + 48 + grain;
  }
  const std::string file = run.files->path("photo.jpg");
  writeJpeg(file, photo, 6);

  return bench::medianOf(5, [&] {
    const auto capture = run.stage->add<app::Capture>(ctx, "assets/spine/shape/face/1/images/main.png", [] {});
    capture->showMenu();
    run.frame(300);
    run.frame(300);
    const engine::Point entry = player::findVisible(*capture, "select_photo")->contentBounds().centre();
    run.touches->finger(1, engine::TouchPhase::began, entry);
    run.touches->finger(1, engine::TouchPhase::ended, entry);
    bench::frame(run);
    const double time = bench::wallTime([&] {
      run.device->photoPicker->choose(file);
      bench::frame(run);
    });
    if (!player::findVisible(*capture, "editPage/photo")) throw engine::Error("The photo is not shown");
    capture->remove();
    return time;
  });
}
