#pragma once
// The page on which the child cuts a part of its own. It covers the editor. The child chooses a paper, cuts a piece out
// of a sheet, may cut more pieces and arrange them, and confirms. Every opening ends with `Close` or `Complete`.
//
//   cutPage->listen<CutPage::Complete>([](auto& cut) { place(cut.target); });
//   cutPage->startCut(PartType::hand);

#include <functional>
#include <memory>
#include <vector>

#include "app/screens/editor/color/material_picker.hpp"
#include "app/screens/editor/cut/cut_pieces.hpp"
#include "app/screens/editor/cut/free_cut.hpp"
#include "lib/logic/state_machine.hpp"

namespace app {

class CutPage : public engine::Group {
 public:
  /// The child left without a part.
  struct Close {};
  /// The child confirmed. The parts lie in the page where they were cut; the listener moves them into a group of its
  /// own.
  struct Complete {
    std::shared_ptr<CutPart> target;  // a `HeadGroup` for a face, else a `CustomGroup`
    std::shared_ptr<CutPart> twin;    // the mirrored copy of an eye, eyebrow, hand or leg; null for other types
  };

  /// The page has slid in and hides all that lies below it, or it begins to slide out.
  struct Covering {
    bool covers;
  };

  /// It starts closed.
  explicit CutPage(lib::Context&);

  /// Is asked after every cut, with the part in the making, twice for a pair. On false the new piece vanishes.
  std::function<bool(const std::vector<PartRef>&)> hasRoomFor = [](const auto&) { return true; };

  /// Opens the page with a fresh sheet for a part of this type. Does nothing while a part is in the making.
  void startCut(PartType);
  /// Opens the page without a sheet, which the add button then brings. Does nothing while it is open.
  void show(PartType);
  /// Takes the first sheet away uncut, and leaves the page as `show` opens it. Does nothing once a piece has been cut.
  void cancelCut() { fsm_.fire(Event::cancelCut); }

  /// Adds a tab that waits above the top edge, and returns it. It holds a hidden icon for each type, named after it.
  Sliding createTab();

 private:
  enum class State {
    daemon,      // closed
    ready,       // open, with neither sheet nor piece
    cutMode,     // the first sheet
    complete,    // the pieces are being arranged
    addCutMode,  // a further sheet
  };
  enum class Event { show, startCut, addCut, cancelCut, cancelAddCut, cutComplete, hide };

  /// Gives the page a new, empty part and then fires the event, if the state allows it.
  void open(Event, PartType);
  void createButtons();
  void createCutPaper();
  void dropCutPaper();
  void takePiece(const std::shared_ptr<CutoffObjectFree>&);
  void showBackground();

  // The handlers of the state machine.
  void onShow();
  void onCutStarts();
  void onCutEnds();
  void onHide();

  // The buttons.
  void addSheet();
  void reset();
  void cancel();
  void close();
  void confirm();

  /// Shows the buttons of the present state and hides all others.
  void showButtons();
  /// Swallows all touches for the time of a slide.
  void blockTouch();

  lib::Context& ctx_;
  lib::StateMachine<State, Event> fsm_;
  std::shared_ptr<engine::Group> sheets_;  // the current one, and one that still slides out
  std::shared_ptr<FreeCut> sheet_;         // null unless one is being cut
  bool sheetTouched_ = false;
  std::shared_ptr<CutPieces> pieces_;
  std::shared_ptr<MaterialPicker> materialPicker_;
  Sliding background_, papers_, closeButton_, helpButton_, completeButton_, addButton_, resetButton_, cancelButton_;
};

}  // namespace app
