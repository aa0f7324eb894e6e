#pragma once
// Shows records as a grid of cells, on pages that the child turns with a finger. Cells and pages count from 1. Lengths
// are in units, and times in ms.
//
//   auto grid = view().add<PagerSlideView>(PagerOptions{.width = w, .height = h, .rows = 2, .columns = 3,
//                                                       .recordNum = 14, .lazyLoading = true});
//   grid->attachCellRender([this](const PagerSlideViewCell& cell) { return newCard(works_[cell.id - 1]); });
//   grid->attachPagerRender([this](PagerSlideView& grid) { dots_->render(grid.getCurrentPageNo(), ...); });
//   grid->render();

#include <functional>
#include <limits>
#include <memory>
#include <optional>
#include <vector>

#include "engine/display/shapes.hpp"
#include "engine/touch/touch.hpp"
#include "lib/controls/direction.hpp"
#include "lib/core/callback.hpp"
#include "lib/time/transition_manager.hpp"

namespace lib {

struct PagerPaddings {
  double left = 0, right = 0, top = 0, bottom = 0;  // the margins of each page
  std::optional<double> cellW = {}, cellH = {};     // the size of a cell; by default the cells fill the page
};

struct PagerOptions {
  double width = 0, height = 0;
  int rows = 1, columns = 1, recordNum = 0;
  PagerPaddings paddings = {};
  Direction direction = Direction::horizontal;
  bool lazyLoading = false;  // only the current page and its neighbours have display objects
  bool autoBlank = false;    // the last page is filled up with cells whose ids lie beyond the records
  bool resists = true;       // past the first and the last page, the view follows the finger at half speed
  bool oneFinger = false;    // further fingers are ignored, in place of dragging together
  double dragThreshold = 0;  // units that a finger must move before the pages follow it
  double mostPerDrag = std::numeric_limits<double>::infinity();  // pages by which one drag can move the view
};

struct PagerSlideViewCell {
  int id;       // the number of its record
  double x, y;  // its centre in the coordinates of `PagerSlideView::layout`
  std::shared_ptr<engine::DisplayObject> displayObject = {};  // null while the cell is not rendered

  void clearDisplayObject();
};

class PagerSlideView : public engine::Container {
 public:
  explicit PagerSlideView(const PagerOptions&);
  const char* kind() const override { return "pager"; }

  /// Returns what a cell shows, or null. The view inserts it and puts it at the cell's centre.
  using CellRender = std::function<std::shared_ptr<engine::DisplayObject>(const PagerSlideViewCell&)>;
  void attachCellRender(CellRender render) { cellRender_ = std::move(render); }
  /// Sets the callback that draws a page indicator. It runs after every refresh, and whenever a page has arrived.
  void attachPagerRender(Callback<PagerSlideView&> render) { pagerRender_ = std::move(render); }
  /// Adds a listener that is called when a finger has turned the page.
  engine::Subscription addFlipListener(Callback<>);

  /// Shows the cells, and begins to take the touches of the view, or those of a larger region that lies behind it.
  /// Throws if no cell render is attached.
  void render(engine::DisplayObject* touchRegion = nullptr);
  /// Makes all cells anew, without moving the pages.
  void refresh();
  /// Changes the number of records and refreshes. The current page number is clamped, but the pages are not moved.
  void adjustCellNum(int recordNum);
  // These take effect at the next refresh.
  void setLazyLoading(bool);
  void setAutoBlank(bool on) { options_.autoBlank = on; }
  bool isLazyLoading() const { return options_.lazyLoading; }

  /// Slides to a page; with lazy loading that always takes 200 ms. The page number is not checked.
  void swithToPage(int pageNo, double time = 200);
  void swithToPageImmediatly(int pageNo);
  /// Switching it off lets go of the fingers, and slides back to the current page.
  void setScrollAble(bool);
  bool isScrollAble() const { return scrollAble_; }

  int getCurrentPageNo() const { return currentPageNo_; }
  /// Sets the number alone, without moving the pages.
  void setCurrentPageNo(int pageNo) { currentPageNo_ = pageNo; }
  int getRowNum() const { return options_.rows; }
  int getColumnNum() const { return options_.columns; }
  int getTotalPageNum() const { return (options_.recordNum + getCellsPerPage() - 1) / getCellsPerPage(); }
  int getCellsPerPage() const { return options_.rows * options_.columns; }
  int getCellPageNo(int id) const { return (id - 1) / getCellsPerPage() + 1; }
  std::vector<PagerSlideViewCell>& getCells() { return cells_; }
  /// Returns null if there is no such cell.
  PagerSlideViewCell* getCellById(int id) { return id >= 1 && id <= std::ssize(cells_) ? &cells_[id - 1] : nullptr; }

  std::vector<PagerSlideViewCell*> getCellsInCurrentPage();
  /// Returns what all rendered cells show.
  std::vector<std::shared_ptr<engine::DisplayObject>> getAllCellsObject() const;

  // For developers.
  /// Draws a frame around the view. A width of 0 takes it away.
  void showStroke(double width, engine::Color = {0, 0.5, 1});
  /// Writes what the view does to the app's log.
  void setDebug(bool on) { debugMode_ = on; }

  /// The first page inside its margins, in local coordinates. The paddings are the gaps between it and the outer cells.
  struct Boundary : engine::Bounds {
    double paddingX = 0, paddingY = 0;
  };
  const Boundary& getBoundary() const { return boundary_; }

  /// The group that holds the cells of all pages, and slides.
  const std::shared_ptr<engine::Group> layout = add<engine::Group>();

 protected:
  void onRemove() override;

 private:
  // Units. A thumb that holds the tablet by its glass slides by up to `slip` as it grips, and then trembles by less
  // than `tremble`. It must neither stop the pages nor shake them while another finger drags.
  static constexpr double slip = 60, tremble = 20;
  struct Finger {
    engine::TouchId id;
    double start;             // where on the axis its drag began, in content coordinates
    double at;                // where it was when the pages last followed it
    bool hasDragged = false;  // it has come further than `slip`
    double way() const { return at - start; }
  };
  void debug(const std::string& message) const;
  void layOut();
  /// Tells whether a cell should have a display object now.
  bool isNeeded(const PagerSlideViewCell&) const;
  /// Renders the needed cells that have no display object.
  void renderCells();
  /// With lazy loading, clears the cells that are no longer needed, and renders the needed ones.
  void updateLazyCells();
  bool touch(engine::TouchEvent&);
  /// Begins the drag of a finger that has just come down, or that a cell's button has let go of.
  Finger takeHold(const engine::TouchEvent&);
  void drag(Finger&, double to);
  /// Tells whether a finger that has come much further than the lifted one keeps the pages.
  bool isHeldWithout(const Finger& lifted) const;
  /// Returns how far all fingers together pull the pages: as far as the one that has come furthest. A thumb that rests
  /// holds nothing back, and fingers that move apart cancel each other out.
  double pull() const;
  /// Returns how far one finger pulls the pages: as far as it has come, but beyond the first and the last page by half.
  /// The pages return with the finger, however large its steps are.
  double pull(const Finger&) const;
  void follow(double way);
  /// Slides to the page that the drag has led to.
  void settle();
  bool slides() const { return transitions_.goingOn() > 0; }
  double offset() const { return axis_.of(layout->position()); }
  double pageStep() const { return axis_.length(localBounds()); }

  PagerOptions options_;
  const Axis axis_;
  Boundary boundary_;
  std::vector<PagerSlideViewCell> cells_;
  CellRender cellRender_;
  Callback<PagerSlideView&> pagerRender_;
  int currentPageNo_ = 1;
  bool scrollAble_ = true, debugMode_ = false;
  std::shared_ptr<engine::Rectangle> frame_;

  std::vector<Finger> fingers_;
  double dragStart_ = 0;  // the offset at which the drag began
  engine::ScopedSubscription listening_;
  TransitionManager transitions_;
};

}  // namespace lib
