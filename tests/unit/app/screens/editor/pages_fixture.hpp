#pragma once
// What the tests of the colour page and the cut page share: the editor's sounds, and fingers that follow a line.

#include <cmath>
#include <vector>

#include "app/screens/editor/editor_sounds.hpp"
#include "app_fixture.hpp"
#include "engine/graphics/renderer.hpp"
#include "lines.hpp"

/// Returns the largest difference between two pictures of one size, in any channel of any pixel, from 0 to 255.
inline int largestDifference(const std::vector<unsigned char>& a, const std::vector<unsigned char>& b) {
  int largest = 0;
  for (size_t i = 0; i < a.size(); ++i) largest = std::max(largest, std::abs(a[i] - b.at(i)));
  return largest;
}

class PagesFixture : public AppFixture {
 protected:
  explicit PagesFixture(engine::RunOptions options = {.windowless = true, .width = 48, .height = 64, .seed = 1})
      : AppFixture(std::move(options)) {
    ctx.sndMgr = std::make_unique<app::EditorSounds>();
  }

  /// Follows the line with a finger, in one frame for each point.
  void trace(const Line& line, bool lift = true) {
    down(line.front());
    for (const engine::Point point : std::span(line).subspan(1)) move(point);
    if (lift) up(line.back());
  }
  engine::Point middleOf(const std::string& path) {
    if (!shown(path)) throw engine::Error(path + " is not shown");
    return find(path).contentBounds().centre();
  }
  /// Lets the slides of a page run out, in a few long frames.
  void settle() {
    for (int frames = 0; frames < 6; ++frames) run.frame(100);
  }
  /// Taps, and waits until the slides that follow are over.
  void press(const std::string& path) {
    tap(middleOf(path));
    settle();
  }

  lib::Context ctx;
};
