#pragma once
// An invisible sheet that is cut like a `FreeCut`, for a screen that shows the cut in a way of its own. The texture
// holds the line, and any shape can show it. The sheet is centred on its origin and may be moved and turned.
//
//   const auto canvas = table->add<CutCanvas>(900, 1200, "large/730");
//   paper->setFill(pattern, canvas->texture());
//   paper->setEffect(lib::shader::composites::eraser);
//   canvas->listen<CutSheet::CutComplete>([](auto& cut) { table->insert(cut.piece); });
//   canvas->setDrawable(true);
//
// A loop closes where the line crosses itself or comes back into a cell of a coarse grid. It gives a piece if it
// reaches more than two cells away from there. A smaller loop leaves the line, and the cut goes on.

#include <map>
#include <optional>
#include <span>
#include <string>
#include <vector>

#include "app/controls/base_grid.hpp"
#include "app/painting/stroke.hpp"
#include "app/screens/editor/cut/cut_sheet.hpp"
#include "engine/graphics/texture.hpp"

namespace app {

class CutCanvas : public CutSheet {
 public:
  /// The texture has changed.
  struct CanvasInvalidate {};

  /// Takes the name of the paper that the piece is made of. With a brush of its own, the sheet takes touches at once.
  CutCanvas(double width, double height, std::string paperName, const std::optional<BaseBrush>& = {});

  const std::shared_ptr<engine::CanvasTexture>& texture() const { return texture_; }

 private:
  /// The points of the line from `first` to `last`, both included, and the point where the line crosses itself.
  struct Loop {
    size_t first, last;
    std::optional<Point> crossing = {};
  };
  void beginStroke(Point) override;
  Piece cutTo(Point) override;
  Piece closeAtLift() override { return cutTo(target_); }  // the curve ends half a move behind the finger
  Point lineEnd() const override { return cutPoints_.empty() ? target_ : cutPoints_.back(); }
  void dropLine() override;

  /// Adds a point to the line, and returns the loop that it closes.
  std::optional<Loop> onDraw(Point);
  /// Returns the loop that the line's last segment closes by crossing an earlier one.
  std::optional<Loop> findCrossing() const;
  /// Adds and draws points. Returns the first loop that gives a piece, and takes all others out of the line.
  Piece onDrawStep(std::span<const Point>);
  bool isActuallyComplete(const Loop&) const;
  /// Returns the loop's corners on the screen.
  std::vector<Point> getClosedPolygon(const Loop&) const;
  void deleteUselessCutPoints(const std::vector<Loop>&);
  void stamp(std::span<const Point>);

  const std::string paperName_;
  const BaseBrush brush_;
  const std::shared_ptr<engine::CanvasTexture> texture_;
  const BaseGrid grid_;
  Stroke stroke_;
  Point target_;  // where the scissors are
  std::vector<Point> cutPoints_;
  std::map<BaseGrid::Cell, std::vector<size_t>> pointsInCell_;  // indices into `cutPoints_`
};

}  // namespace app
