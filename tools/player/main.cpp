// The app with start options, scripts, and scenes for developers.

#include <cstdio>
#include <cstring>
#include <exception>
#include <iostream>
#include <optional>

#include "config/start.hpp"
#include "engine/files/documents.hpp"
#include "engine/run.hpp"
#include "lib/app.hpp"
#include "options.hpp"
#include "scenes/scenes.hpp"
#include "script.hpp"

int main(int count, char** arguments) {
  if (count > 1 && std::strcmp(arguments[1], "--help") == 0) {
    std::fputs(player::usage, stdout);
    return 0;
  }
  try {
    const player::Options options = player::readOptions(count, arguments);
    if (options.listsScenes) {
      std::fputs(scenes::overview().c_str(), stdout);
      return 0;
    }
    // A program that plays reads the answers from the standard output, so the app's log must not get between them.
    std::ostream out(std::cout.rdbuf());
    if (options.script == "-") std::cout.rdbuf(std::cerr.rdbuf());
    std::optional<engine::DocumentsLock> lock;  // a script without --data has a directory of its own
    if (!options.run.windowless || !options.run.documents.empty()) lock.emplace(options.run.documents);
    engine::Run run(options.run);
    lib::App app;
    scenes::add(*run.scenes);
    player::Script script(run, out, options.checksStills);
    if (options.scene.empty()) {
      config::start();
    } else {
      const app::SceneInfo first = scenes::named(options.scene);
      config::startWith(first.name, first.params);
    }
    if (options.script.empty()) {
      run.loop();
    } else if (options.script == "-") {
      script.converse(std::cin);
    } else {
      script.play(options.script);
      std::puts("ok");
    }
    return 0;
  } catch (const std::exception& error) {
    std::fprintf(stderr, "player: %s\n", error.what());
    return 1;
  }
}
