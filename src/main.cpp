/*
 * Starts the game and turns its outcome into an exit code: 0 after a normal end, 1 after an
 * exception, 2 for an unknown argument.
 */
#include <cstdio>
#include <exception>
#include <string_view>

#include "config/start.hpp"
#include "engine/device/alert.hpp"
#include "engine/device/device.hpp"
#include "engine/files/documents.hpp"
#include "engine/run.hpp"
#include "lib/app.hpp"

int main(int count, char** arguments) {
  if (count > 1) {
    std::puts("Paper Friends " APP_VERSION "\nIt takes no options. To leave it, hold Escape and press Enter.");
    const std::string_view option = arguments[1];
    return option == "--help" || option == "--version" ? 0 : 2;
  }
  try {
    // Locals are destroyed in reverse order, so the lock outlasts both the app and the run.
    const engine::DocumentsLock lock;
    engine::Run run({.fullScreen = true});
    run.device->appVersion = APP_VERSION;
    lib::App app;
    config::start();
    run.loop();
    return 0;
  } catch (const std::exception& error) {
    // The app, the run and the lock are already destroyed here.
    std::fprintf(stderr, "Paper Friends can't start. %s\n", error.what());
    engine::systemAlert("Paper Friends can't start", error.what());  // whoever has tapped the icon sees no terminal
    return 1;
  }
}
