#pragma once
// A sheet of paper as large as the screen, out of which the child cuts one piece. The first touch brings the scissors;
// from then on the cut goes on only where they are dragged, so it is one line however often the finger lifts. When the
// line closes around enough paper, the sheet hands out the piece. A smaller loop is wiped away and the cut goes on.
//
// The finger that holds the scissors keeps them, so a knuckle that comes down beside it does no harm.
// The sheet's own coordinates are those of the screen, so a piece has the very pattern that lay there.

#include <optional>
#include <string>

#include "app/character/cutoff_object_free.hpp"
#include "app/screens/editor/cut/cut_line.hpp"
#include "app/screens/editor/cut/slit.hpp"
#include "lib/time/transition_manager.hpp"
#include "lib/touch/draggable.hpp"

namespace app {

class FreeCut : public engine::Group {
 public:
  /// The sheet sends `DrawBegan`, `Draw` and `DrawRelease` for every stroke, and this once, after the last of them.
  struct CutComplete {
    std::shared_ptr<CutoffObjectFree> piece;  // has no parent yet
  };

  /// Takes the name of a paper, such as "large/730". The sheet takes no touches until it is made drawable.
  explicit FreeCut(const std::string& paperName);

  /// Switching it off ends a stroke under way. A completed sheet stays off.
  void setDrawable(bool);
  /// Changes the paper and keeps the cut line.
  void changeMaterial(const std::string& paperName);
  /// Throws the cut line away and waits for a new first touch. Does nothing on a completed sheet.
  void resetCut();

 private:
  using Piece = std::shared_ptr<CutoffObjectFree>;

  void createCutTip();
  bool firstTouch(const engine::TouchEvent&);
  void beginStroke(engine::Point finger);
  void continueStroke(const lib::DragEvent&);
  void finishStroke();
  void endStroke();

  /// Leads the line to a point and draws it. Returns the piece when the line has closed on its way.
  Piece cutTo(engine::Point);
  /// Returns the piece inside the line from the point `start` to its end, or null if that is too small or no polygon.
  Piece closeLoop(size_t start) const;
  /// Does the same for a loop whose end lies within `reach` units of the line. Returns null if there is no such loop.
  Piece closeGap(double reach) const;
  void complete(const Piece&);

  std::string materialName_;
  std::shared_ptr<engine::Rectangle> paper_;
  std::shared_ptr<Slit> slit_;
  std::shared_ptr<engine::Group> tip_;           // the scissors at the end of the line
  std::shared_ptr<engine::DisplayObject> hint_;  // shows how to cut, until the sheet is touched
  lib::TransitionManager breathing_;

  std::optional<CutLine> line_;  // none before the first touch
  engine::Point grabOffset_;     // from the finger to the tip
  bool drawable_ = false, stroking_ = false, moved_ = false, completed_ = false;
};

}  // namespace app
