#pragma once
// Two games with things that are dragged: pieces that snap into their outlines, and creatures of which two belong
// together. Both use the owner's tweens.

#include <set>
#include <string>

#include "engine/display/text.hpp"
#include "lib/context.hpp"
#include "lib/core/callback.hpp"

namespace app {

/// A jigsaw puzzle. The group holds the outlines; each has the name of its piece. They show only while a piece is held.
///
///   Jigsaw puzzle(owner, *outlines, [this] { cheer(); });
///   for (auto& piece : pieces) puzzle.moveTouch(*piece);
class Jigsaw {
 public:
  /// `onComplete` is called when the last piece is in its place.
  Jigsaw(lib::Context& owner, engine::Group& edgeGroup, lib::Callback<> onComplete);
  /// Lets a piece be dragged. Dropped with its middle on its outline, it snaps in and stays. Anywhere else it falls to
  /// the bottom of the screen.
  void moveTouch(engine::DisplayObject& piece);

 private:
  struct State {
    lib::Context& owner;
    std::shared_ptr<engine::Group> edges;
    lib::Callback<> onComplete;
    int count = 0;  // the pieces that are not placed yet
    std::set<const engine::DisplayObject*> held = {};
  };
  static void drop(const std::shared_ptr<State>&, engine::DisplayObject& piece);

  std::shared_ptr<State> state_;  // the pieces share it
};

/// Lets a creature be dragged onto another one of its kind. Both then vanish, and the counter, a text such as "x3",
/// counts the pairs. `nameId` tells the kind. One that meets no match stays inside `clampBoundary`, a box on the
/// screen.
void addBugTouch(lib::Context& owner, engine::DisplayObject& creature, const std::string& nameId, engine::Text& counter,
                 const engine::Bounds& clampBoundary);

}  // namespace app
