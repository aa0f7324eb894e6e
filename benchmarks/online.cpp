// What the online gallery costs the loop while it talks to a server on this machine.

#include "../tests/unit/gallery_server.hpp"
#include "app/lib/scene_helper.hpp"
#include "app/model/works.hpp"
#include "bench.hpp"
#include "config/start.hpp"
#include "engine/touch/touch.hpp"
#include "lib/app.hpp"
#include "player/find.hpp"

/// The longest frame while a list of 200 works arrives, is paged through, and its last work is downloaded.
FIGURE(online_worst_ms, "ms") {
  engine::Run run(bench::tablet());
  lib::App app;
  StandInServer server;
  GalleryServer gallery(server, app.config.network.apiKey);
  gallery.addSamples(run.files->path("assets/course", engine::Directory::resource), 200);
  app.config.network.baseURL = server.url();
  config::startWith(app::SceneInfo::webview().name);
  bench::frame(run);

  double worst = 0;
  const auto play = [&](int frames) {
    for (; frames > 0 || run.http->count() > 0; --frames)
      worst = std::max(worst, bench::time([&] { bench::frame(run); }));
  };
  const auto drag = [&](engine::Point from, engine::Point to) {
    using enum engine::TouchPhase;
    constexpr int steps = 4;
    for (int i = 0; i <= steps; ++i) {
      run.touches->finger(1, i == 0 ? began : i < steps ? moved : ended, from + (to - from) * (1.0 * i / steps));
      play(1);
    }
  };
  const auto tapOn = [&](const std::string& path) {
    const auto* object = player::findVisible(*run.stage, path);
    if (!object) throw engine::Error(path + " is not shown");
    drag(object->toContent({}), object->toContent({}));
    play(40);
  };

  play(40);
  for (int page = 1; page < 23; ++page) {
    drag({1400, 1024}, {100, 1024});
    play(15);
  }
  play(30);
  tapOn("card200");
  tapOn("preview/action");
  play(40);
  if (app::Works::list().size() != 1) throw engine::Error("Nothing was downloaded");
  return worst;
}
