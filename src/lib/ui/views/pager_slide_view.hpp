#pragma once
// Records as a grid of cells, on pages that the child turns with a finger. Cells and pages count from 1.
//
//   auto grid = view().add<PagerSlideView>(PagerOptions{.width = w, .height = h, .rows = 2, .columns = 3,
//                                                       .recordNum = 14, .lazyLoading = true});
//   grid->attachCellRender([this](const PagerSlideViewCell& cell) { return newCard(works_[cell.id - 1]); });
//   grid->attachPagerRender([this](PagerSlideView& grid) { dots_->render(grid.getCurrentPageNo(), ...); });
//   grid->render();

#include <functional>
#include <memory>
#include <optional>
#include <vector>

#include "engine/touch/touch.hpp"
#include "lib/system/callback.hpp"
#include "lib/system/transition_manager.hpp"
#include "lib/ui/views/direction.hpp"

namespace lib {

struct PagerPaddings {
  double left = 0, right = 0, top = 0, bottom = 0;
  std::optional<double> cellW = {}, cellH = {};  // none: the cells fill the page
};

struct PagerOptions {
  double width = 0, height = 0;
  int rows = 1, columns = 1, recordNum = 0;
  PagerPaddings paddings = {};
  Direction direction = Direction::horizontal;
  bool lazyLoading = false;  // only the current page and its neighbours have display objects
  bool autoBlank = false;    // the last page is filled up with cells beyond the records
  bool resists = true;       // beyond the ends the pages follow the finger by half
};

struct PagerSlideViewCell {
  int id;
  double x, y;  // its centre on the sliding layer
  std::shared_ptr<engine::DisplayObject> displayObject = {};

  void clearDisplayObject();
};

class PagerSlideView : public engine::Container {
 public:
  explicit PagerSlideView(const PagerOptions&);
  const char* kind() const override { return "pager"; }

  /// Makes what a cell shows; the view puts it at the cell's centre.
  using CellRender = std::function<std::shared_ptr<engine::DisplayObject>(const PagerSlideViewCell&)>;
  void attachCellRender(CellRender render) { cellRender_ = std::move(render); }
  /// Called after every render and whenever a page has arrived.
  void attachPagerRender(Callback<PagerSlideView&> render) { pagerRender_ = std::move(render); }
  /// Called when a finger has turned the page.
  engine::Subscription addFlipListener(Callback<>);

  /// Shows the cells and begins to take the touches of the view, or of a larger region that lies behind it.
  void render(engine::DisplayObject* touchRegion = nullptr);
  // These make all cells anew and leave the pages where they stand.
  void refresh();
  void adjustCellNum(int recordNum);

  void swithToPage(int pageNo, double time = 200);
  void swithToPageImmediatly(int pageNo);
  /// Switching it off lets go of the fingers.
  void setScrollAble(bool);
  bool isScrollAble() const { return scrollAble_; }

  int getCurrentPageNo() const { return currentPageNo_; }
  int getTotalPageNum() const { return (options_.recordNum + getCellsPerPage() - 1) / getCellsPerPage(); }
  int getCellsPerPage() const { return options_.rows * options_.columns; }
  int getCellPageNo(int id) const { return (id - 1) / getCellsPerPage() + 1; }
  std::vector<PagerSlideViewCell>& getCells() { return cells_; }
  /// Nothing when there is none.
  PagerSlideViewCell* getCellById(int id) { return id >= 1 && id <= std::ssize(cells_) ? &cells_[id - 1] : nullptr; }

  /// The box of one page about the view's centre, and how far inside it the outer cells end.
  struct Boundary : engine::Bounds {
    double paddingX = 0, paddingY = 0;
  };
  const Boundary& getBoundary() const { return boundary_; }

  /// The sliding layer.
  const std::shared_ptr<engine::Group> layout = add<engine::Group>();

 protected:
  void onRemove() override;

 private:
  struct Finger {
    engine::TouchId id;
    engine::Point at;
  };
  void layOut();
  /// Renders the cells that should show; with `release`, those that need not are let go first.
  void load(bool release);
  bool touch(engine::TouchEvent&);
  void follow(double way);
  void settle();
  double offset() const { return axis_.of(layout->position()); }
  double pageStep() const { return axis_.length(localBounds()); }

  PagerOptions options_;
  const Axis axis_;
  Boundary boundary_;
  std::vector<PagerSlideViewCell> cells_;
  CellRender cellRender_;
  Callback<PagerSlideView&> pagerRender_;
  int currentPageNo_ = 1;
  bool scrollAble_ = true;

  std::vector<Finger> fingers_;
  double dragStart_ = 0;
  engine::ScopedSubscription listening_;
  TransitionManager transitions_;
};

}  // namespace lib
