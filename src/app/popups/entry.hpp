#pragma once
// The popup that asks what to do with a work: edit it again, or play one of the three games with it. It never touches
// the work itself.
//
//   Entry::open(*this, view(), *tappedCard, {.editCall = [this] { edit(); }, .gotoGameCallBack = ...});

#include <string>

#include "app/popups/layout_popup.hpp"

namespace app {

struct Work;

class Entry : public LayoutPopup {
 public:
  /// The popup has removed itself when one of them is called. Each may be empty.
  struct Calls {
    lib::Callback<> cancelCall = {};
    /// Without it there is no edit button, and the games fill the row.
    lib::Callback<> editCall = {};
    /// Receives the name of the chosen game, such as "game1".
    lib::Callback<const std::string&> gotoGameCallBack = {};
  };

  /// Returns the calls that leave for the editor or for a game with a saved work. A free-cut work has no games.
  static Calls editOrPlay(const Work&, int pageNo);

  /// Adds the popup on top of `parent`, which must have no transform. It grows out of the control that was tapped, and
  /// shrinks back into it when it is closed.
  static void open(lib::Context& ctx, engine::Group& parent, const engine::DisplayObject& tapped, const Calls&);

  Entry(lib::Context& ctx, const Calls&);
};

}  // namespace app
