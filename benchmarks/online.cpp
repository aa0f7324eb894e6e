// What the online gallery costs the loop while it talks to a server on this machine.

#include "app_bench.hpp"
#include "config/start.hpp"
#include "engine/net/http.hpp"
#include "gallery_server.hpp"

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

  Finger finger(run);
  const double worst = bench::worstFrame(finger, [&] {
    // No touch comes while a request is open: each frame is followed by as many as the answers take.
    finger.frame = [&run, measured = finger.frame](double milliseconds) {
      do measured(milliseconds);
      while (run.http->count() > 0);
    };
    const auto tapOn = [&](const std::string& path) {
      const engine::Point place = finger.find(path).toContent({});
      bench::swipe(finger, place, place, 4);
      finger.waitFrames(40);
    };
    finger.waitFrames(40);
    for (int page = 1; page < 23; ++page) {
      bench::swipe(finger, {1400, 1024}, {100, 1024}, 4);
      finger.waitFrames(15);
    }
    finger.waitFrames(30);
    tapOn("card200");
    tapOn("preview/action");
    finger.waitFrames(40);
  });
  if (app::Works::list().size() != 1) throw engine::Error("Nothing was downloaded");
  return worst;
}
