#pragma once
// The stage and the dancers on it. They all do the same: a small idle step, which a move interrupts.

#include <optional>
#include <vector>

#include "app/character/game_character.hpp"
#include "app/layout/layout_node.hpp"
#include "lib/touch/gesture.hpp"

namespace app::dancing {

/// How one animation goes over into the next.
enum class Transition { cut, crossFade };

class DancerManager {
 public:
  static constexpr size_t maxDancers = 5;

  /// Builds the stage on top of `parent`, with the first dancer standing still on it. They pause with the context.
  /// The idle step keeps the tempo, in beats a minute.
  DancerManager(lib::Context&, engine::Group& parent, const CharacterSource& first, Transition, double tempo);
  DancerManager(const DancerManager&) = delete;

  /// Rearranges the stage for one more, unless it is full. The newcomer joins in with the others' next step.
  void addDancer(const CharacterSource&);
  bool isFull() const { return roles_.size() >= maxDancers; }

  /// Lets all do the idle step, from its beginning.
  void standBy();
  /// Lets all dance one of the gesture's moves, and then go on with the idle step. The move is fitted to `beatLength`
  /// ms, limited to 500 to 1500; a turn, or a move without a beat length, keeps its own pace. "stay" does nothing.
  void dance(lib::Gesture, std::optional<double> beatLength);

 private:
  void placeDancers();
  void syncDancer();
  void startNewcomers();

  lib::Context& ctx_;
  const std::shared_ptr<LayoutNode> layout_;
  const Transition transition_;
  const double idleSpeed_;
  std::vector<std::shared_ptr<SpineMonster>> roles_;  // in the order in which they came
};

}  // namespace app::dancing
