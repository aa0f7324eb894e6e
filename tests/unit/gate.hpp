#pragma once

#include <string>

#include "engine/display/text.hpp"
#include "engine/run.hpp"
#include "player/find.hpp"

/// Returns the path of the key that opens the parental gate on the screen, as a grown-up knows it.
inline std::string keyToGate() {
  const auto number = [](const char* path) {
    return std::stoi(dynamic_cast<engine::Text&>(*player::findVisible(*engine::run().stage, path)).text());
  };
  return "gate/key" + std::to_string(number("gate/num1") + number("gate/num2"));
}
