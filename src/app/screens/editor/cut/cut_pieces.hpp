#pragma once
// The pieces on the cut page, and what fingers do with them. One finger moves a piece and two size and turn it; a long
// press restacks it; a drop on the delete zone throws it away. A piece that others cover shows as a dotted outline.

#include <memory>

#include "app/character/cut_part.hpp"
#include "app/screens/editor/sliding.hpp"

namespace app {

class CutPieces : public engine::Group {
 public:
  /// The last piece was thrown away.
  struct Emptied {};

  explicit CutPieces(lib::Context&);

  /// Takes the empty part that the pieces go into.
  void setTargetGroup(std::shared_ptr<CutPart>);
  /// Ends all gestures for good and returns the part, which is still a child of this group.
  std::shared_ptr<CutPart> releaseTargetGroup();
  /// Returns the part that the pieces go into; null while the page is closed.
  const std::shared_ptr<CutPart>& target() const { return target_; }
  bool empty() const { return !target_ || target_->pieces().empty(); }

  /// Adds a piece to the part. It keeps its place on the screen.
  void addPiece(const std::shared_ptr<CutoffObjectFree>&);
  /// Removes a piece, with the sound of a part that vanishes.
  void throwAway(CutoffObjectFree&);
  /// While another sheet is cut, the pieces are faint contours and take no touches. A drag under way ends.
  void showContours();
  /// Undoes `showContours`.
  void showWhole();

 private:
  /// What is known of a piece while it is on the page.
  struct Handling {
    double restScale = 1;
    bool moved = false;  // in this drag
    engine::TimerRef longPress;
  };

  void addPinchAndZoomComponent(CutoffObjectFree&);
  void onBegan(CutoffObjectFree&);
  void onFingers(CutoffObjectFree&, int count);
  void onMoved(CutoffObjectFree&);
  /// `lifted` is false for a cancelled touch.
  void onEnded(CutoffObjectFree&, bool lifted);

  /// Lets the piece grow until its smaller side is 24 units longer, and shrink back.
  void pop(CutoffObjectFree&);
  /// Stops the piece's tweens and gives it its rest scale.
  void settle(CutoffObjectFree&);
  /// Takes back all that shows that a finger holds the piece.
  void putDown(CutoffObjectFree&);
  void restack(CutoffObjectFree&);
  /// Moves a piece that reaches out of the screen back, and a small one also out from under the buttons at its sides.
  void pushOntoScreen(CutoffObjectFree&);
  bool isOverDeleteZone(const CutoffObjectFree&) const;
  /// Lays the outlines over their pieces, and shows those of the covered ones.
  void checkCovered();

  lib::Context& ctx_;
  std::shared_ptr<CutPart> target_;
  std::shared_ptr<engine::Group> outlines_;
  Sliding deleteZone_;
  int piecesCut_ = 0;
};

}  // namespace app
