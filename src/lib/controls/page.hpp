#pragma once
// A page of a book, with a picture on either side, that the child turns with a finger. Its origin lies on the spine:
// the front is to the right of it and the back to the left. Turning is drawn flat: a face gets narrower and darker, and
// its outer edge higher.
//
//   auto page = book->add<Page>(PageOptions{.width = 600, .height = 800});
//   page->setFrontAndBackImages(story, paper);
//   page->listen<PageEvent>([this](PageEvent& event) { if (event.phase == PagePhase::crossed) stackAnew(); });
//   page->enableTouch();

#include <optional>
#include <vector>

#include "engine/display/shapes.hpp"
#include "lib/core/callback.hpp"
#include "lib/time/transition_manager.hpp"
#include "lib/touch/touch_manager.hpp"

namespace lib {

class Page;

enum class PageSide { front, back };

enum class PagePhase {
  grabbed,    // a finger comes down on the page
  dragged,    // it has moved the page
  released,   // it lets go, and the page begins to settle
  crossed,    // the other side has come into view
  completed,  // the page lies flat again
};
/// Sent to the page's listeners.
struct PageEvent {
  PagePhase phase;
  Page& page;
};

/// An invisible rectangle on one side of a page that can be tapped.
class TouchRect : public engine::Rectangle {
 public:
  TouchRect(const engine::Bounds&, PageSide);
  const PageSide side;
};
/// Sent to the page's listeners too. A `release` follows a `press` only if no finger on the page has moved meanwhile.
struct TouchRectEvent {
  enum Phase { press, release } phase;
  TouchRect& rect;
};

struct PageOptions {
  double width = 32, height = 32;  // the size of both faces, unless one has its own
  std::optional<double> frontWidth = {}, frontHeight = {}, backWidth = {}, backHeight = {};
  double frontAnchorX = 0, backAnchorX = 1;  // where the spine lies on each face, from 0 (left) to 1 (right)
  double depth = 256;  // how far the outer edge rises at its top, and sinks at its bottom, halfway through the turn
  bool keepsWidth = false;        // set for a cover; other pages get narrower the deeper they lie in the book
  engine::TextureRef shade = {};  // a shadow that fades to the right; it falls from the outer edge while the page turns
};

class Page : public engine::Group {
 public:
  explicit Page(const PageOptions&);
  const char* kind() const override { return "page"; }

  /// Gives the faces other sizes, and lays the page flat on its present side.
  void configureRects(const PageOptions&);
  /// Makes the front white and the back grey.
  void setBlankRect();
  void setFrontAndBackImages(engine::TextureRef front, engine::TextureRef back);
  /// The faces. A holder may shift them.
  const std::shared_ptr<engine::Mesh>& front() const { return front_.mesh; }
  const std::shared_ptr<engine::Mesh>& back() const { return back_.mesh; }

  /// Adds a rectangle to be tapped. The box is relative to the middle of its face.
  std::shared_ptr<TouchRect> addTouchRect(const engine::Bounds&, PageSide);

  PageSide side() const { return turn_ > 0 ? PageSide::front : PageSide::back; }
  /// Returns how far the page is turned: 1 is flat on its front, 0 upright, and -1 flat on its back.
  double turn() const { return turn_; }
  /// Turns the page in `time` ms. `onCross` is called as the sides change, if they do. `onComplete` is called when the
  /// page lies flat again, even if the child has caught it on its way and put it back.
  void flipTo(PageSide, double time = 1000, Callback<> onCross = {}, Callback<> onComplete = {});

  /// The holder's number for the page in its pile of pages that show their front: 1 is the widest.
  int zOrder = 1;
  /// Makes the page as wide as its place in the pile asks: 3 units narrower for each place. A page that shows its front
  /// goes by its `zOrder`, and one that shows its back by its place in its group, whose first child is the book's back
  /// cover. Call it when the pages have been stacked anew.
  void updateWidth();
  /// A page deep in its pile shows no more than its outer edge. Drawing only that saves nearly all of its time.
  void setCovered(bool);

  /// A new page takes no touches.
  void enableTouch();
  /// Also lets go of a finger; the page then settles on the side that it shows.
  void disableTouch();

 private:
  struct Face {
    std::shared_ptr<engine::Mesh> mesh;
    double width = 0, height = 0, anchorX = 0;
    float brightness = 1;  // of the face while it lies flat
  };
  static Face newFace();
  double widthOf(const Face&) const;
  const Face& shown() const { return side() == PageSide::front ? front_ : back_; }
  void shape(const Face&);
  void castShade(double outerEdge);
  void setTurn(double);
  void turnTo(PageSide, double time, engine::Easing);
  void arrive();
  bool touch(engine::TouchEvent&);
  void letGo();
  void updateTouchRects();
  /// The page holds each finger on it, so the taps on its pictures only hear from the page how a touch ends.
  void tellTaps(engine::TouchEvent);
  void tell(PagePhase phase) { dispatch(PageEvent{phase, *this}); }

  Face front_ = newFace(), back_ = newFace();
  std::shared_ptr<engine::Image> shade_;
  double depth_ = 0, narrowing_ = 0;  // units
  bool keepsWidth_ = false, touchable_ = false, covered_ = false;
  double turn_ = 1;
  std::vector<std::shared_ptr<TouchRect>> touchRects_;
  Callback<> onCross_;
  std::vector<Callback<>> onComplete_;
  Grip grip_;
  double reach_ = 0;  // where the finger has pulled the outer edge: units to the right of the spine
  TransitionManager transitions_;
};

}  // namespace lib
