#pragma once

#include <string>

#include "engine/display/text.hpp"
#include "finger.hpp"

/// Solves the sums of the parental gate on the screen, if one is there, as a grown-up does. It returns in the frame
/// that opens the gate.
inline void solveGate(engine::Run& run) {
  Finger finger(run);
  const auto text = [&](const char* path) {
    const auto* label = dynamic_cast<engine::Text*>(finger.shown(path));
    return label ? label->text() : "";
  };
  while (finger.shown("gate")) {
    for (const char digit : std::to_string(std::stoi(text("gate/num1")) + std::stoi(text("gate/num2"))))
      finger.tapOn(std::string("gate/key") + digit);
    finger.waitUntil("the next sum", [&] { return text("gate/answer").empty(); });
  }
}
