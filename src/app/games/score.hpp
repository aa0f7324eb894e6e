#pragma once
// A counter of what has been caught, with a fish beside it, at the top right of the screen.
//
//   auto score = view().add<Score>(*this, 1);
//   score->add();    // " X 1"

#include "engine/display/text.hpp"
#include "lib/context.hpp"

namespace app {

class Score : public engine::Group {
 public:
  /// The penguin's fish is a picture, the duck's swims.
  enum class Type { duck, penguin };

  /// Each catch counts `singleScore` points.
  Score(lib::Context& ctx, int singleScore, Type = Type::duck);

  using Group::add;
  /// Adds one catch, unless the game is over.
  void add() {
    if (!over) totalAdd();
  }
  /// Adds one catch in any case.
  void totalAdd();
  /// Removes the duck's fish.
  void clear();

  int total() const { return total_; }
  /// Set it when the game ends.
  bool over = false;

 private:
  lib::Context& ctx_;
  const int singleScore_;
  const Type type_;
  std::shared_ptr<engine::DisplayObject> tag_;  // the fish
  std::shared_ptr<engine::Text> score_;
  int total_ = 0;
};

}  // namespace app
