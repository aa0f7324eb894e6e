#pragma once
// A sheet of paper, as large as the screen, out of which the child cuts one piece. When the cut line closes around
// enough paper, the sheet hands out the piece. A smaller loop is wiped away and the cut goes on.
//
// The sheet's own coordinates are those of the screen, so a piece has the very pattern that lay there.

#include <optional>
#include <string>

#include "app/screens/editor/cut/cut_line.hpp"
#include "app/screens/editor/cut/cut_sheet.hpp"
#include "app/screens/editor/cut/slit.hpp"

namespace app {

struct FreeCutOptions {
  /// The sheet's edges, if it is not as large as the screen.
  std::optional<engine::Bounds> box = {};
  /// Gives the slit its width and its form. With a brush of its own, the sheet takes touches at once.
  std::optional<BaseBrush> brush = {};
};

class FreeCut : public CutSheet {
 public:
  /// Takes the name of a paper, such as "large/730". The sheet takes no touches until it is made drawable.
  explicit FreeCut(const std::string& paperName, const FreeCutOptions& = {});

  /// Changes the paper and keeps the cut line.
  void changeMaterial(const std::string& paperName);

 private:
  void beginStroke(Point) override;
  Piece cutTo(Point) override;
  Piece closeAtLift() override;
  Point lineEnd() const override { return line_->points().back(); }
  void dropLine() override;

  /// Returns the piece inside the line from the point `start` to its end, or null if that is too small or no polygon.
  Piece closeLoop(size_t start) const;
  /// Does the same for a loop whose end lies within `reach` units of the line. Returns null if there is no such loop.
  Piece closeGap(double reach) const;

  std::string materialName_;
  std::shared_ptr<engine::Rectangle> paper_;
  std::shared_ptr<Slit> slit_;
  std::shared_ptr<engine::DisplayObject> hint_;  // shows how to cut, until the sheet is touched
  std::optional<CutLine> line_;                  // none before the first touch
};

}  // namespace app
