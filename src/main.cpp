#include <cstdio>
#include <exception>

#include "config/start.hpp"
#include "engine/run.hpp"
#include "lib/app.hpp"

int main() {
  try {
    engine::Run run;
    lib::App app;
    config::start();
    run.loop();
    return 0;
  } catch (const std::exception& error) {
    std::fprintf(stderr, "Paper Friends can't start. %s\n", error.what());
    return 1;
  }
}
