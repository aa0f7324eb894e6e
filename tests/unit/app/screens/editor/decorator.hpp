#pragma once
// Paints and cuts in the open editor with one finger, through the real buttons and pages.
//
//   Decorator artist(child);
//   artist.cut(PartType::face, "paper2", arc({768, 900}, 400));

#include <vector>

#include "builder.hpp"
#include "lines.hpp"

namespace app {

class Decorator {
 public:
  explicit Decorator(Builder& child) : child_(child) {}

  /// Taps, and waits until the slides that follow are over.
  void press(const std::string& path) {
    child_.tapOn(path);
    child_.wait(500);
  }
  /// Follows the line with one frame for each point.
  void trace(const Line& line) {
    child_.touch(engine::TouchPhase::began, line.front());
    for (const engine::Point point : std::span(line).subspan(1)) child_.touch(engine::TouchPhase::moved, point);
    child_.touch(engine::TouchPhase::ended, line.back());
  }

  /// Taps the scissors in the list of a type of the present step.
  void openCutPage(PartType type) {
    const bool onHead = type == PartType::face || traits(type).isMember;
    const std::string tab = traits(type).name + (onHead ? "" : "_combine");
    if (!child_.shown("itemsGroup/" + tab)) press("cardGroup/" + tab);
    press("itemsGroup/" + tab + "/custom_cut");
  }
  /// Cuts a part of one piece and confirms it. The paper's sample must be in sight without scrolling.
  void cut(PartType type, const std::string& paper, const Line& loop) {
    openCutPage(type);
    child_.tapOn("cutPage/" + paper);
    trace(loop);
    child_.wait(350);
    press("completeButton");
  }

 private:
  Builder& child_;
};

}  // namespace app
