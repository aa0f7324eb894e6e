#pragma once
// The points of a game. Each gain flies in from where it was won.

#include "engine/display/text.hpp"
#include "lib/context.hpp"

namespace app {

/// The right edge of the number lies at the bar's origin.
class ScoreBar : public engine::Group {
 public:
  explicit ScoreBar(lib::Context& ctx, engine::Font font = engine::Font::app);

  /// Adds the points at once, and lets their number fly to the bar inside `parent`, from `position` in its coordinates.
  /// A score of 0 or less does nothing.
  void addScore(int score, engine::Point position, engine::Group& parent);
  /// Shows another total, with a pulse.
  void update(int newScore);

 private:
  std::shared_ptr<engine::Text> addNumber(engine::Group& parent, const std::string& text, double size) const;

  lib::Context& ctx_;
  const engine::Font font_;
  std::shared_ptr<engine::Text> score_;
  int total_ = 0;
};

}  // namespace app
