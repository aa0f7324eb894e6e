#pragma once
// The popup that asks what to do with a work: edit it again, or play one of the three games with it. It never touches
// the work itself.
//
//   Entry::open(*this, view(), *tappedCard, {.editCall = [this] { edit(); }, .gotoGameCallBack = ...});

#include <functional>
#include <string>

#include "app/ui/status/transform.hpp"

namespace app {

struct Work;

class Entry : public Trans {
 public:
  /// The popup has removed itself when one of them is called. Each may be empty.
  struct Calls {
    std::function<void()> cancelCall = {};
    /// Without it there is no edit button, and the games fill the row.
    std::function<void()> editCall = {};
    /// Receives "game1", "game2" or "game3".
    std::function<void(const std::string& gameName)> gotoGameCallBack = {};
  };

  /// Returns the calls that leave for the editor or for a game with a saved work. A free-cut work has no games.
  static Calls editOrPlay(const Work&, int pageNo);

  /// Adds the popup on top of `parent`, which must have no transform. It grows out of the control that was tapped, and
  /// shrinks back into it when it is closed.
  static void open(lib::Context& ctx, engine::Group& parent, const engine::DisplayObject& tapped, const Calls&);

  Entry(lib::Context& ctx, const Calls&);

 private:
  /// Returns a callback that removes the popup and then makes the call, if there is one.
  std::function<void()> leaveBy(std::function<void()> call);
};

}  // namespace app
