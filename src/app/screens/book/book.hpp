#pragma once
// A book with a page for each course. Its pages turn under the finger, and a tap on a picture chooses the course. A
// small hand need not reach across the book: a page that is let go after a quarter of its way falls over.
//
//   auto book = view().add<Book>(*this);
//   book->registerButtonListener([this](auto phase, const Course& course) { ... });
//   book->start(sceneVariables().bookPageNo);
//
// Its spine stands near the left edge of the screen, halfway down; a holder may move it. Page numbers count both sides:
// the cover has -1 while the book is closed and 0 when it is open, the first course has 1, its back 2, the second 3.
// The number of the last page that was turned is kept in `SceneVariables::bookPageNo`.

#include <string>
#include <vector>

#include "app/works/course.hpp"
#include "lib/context.hpp"
#include "lib/controls/page.hpp"

namespace app {

class Book : public engine::Group {
 public:
  using Listener = lib::Callback<lib::TouchRectEvent::Phase, const Course&>;
  /// Sent to the book's listeners when a page has been turned and lies flat.
  struct Opened {
    const Course& course;  // the picture that shows; under the cover, the one that comes next
  };

  /// `baseDir` holds the book's pictures.
  explicit Book(lib::Context&, std::string baseDir = "assets/images/scene/home/book/");
  const char* kind() const override { return "book"; }
  /// Returns where the spine is, in the book's own coordinates.
  static double spineX();

  /// Opens the book at a page; with -1 it stays closed. At the very first visit it lies aside, and a touch pulls it in
  /// before it opens.
  void start(int pageIndex);
  /// Turns the pages up to this one, one after the other. Meanwhile the book takes no touches, and further calls wait.
  void flipToPage(int pageIndex);
  /// Adds a listener for a finger on a picture: `press`, and `release` unless it has turned the page.
  void registerButtonListener(const Listener&);

 private:
  /// The cover, or a course with its page.
  struct Leaf {
    std::shared_ptr<lib::Page> page;
    Course course = {};
    engine::TextureRef picture = {};  // held while the page is near, so that it is read in good time
    bool painted = false;
  };

  std::string image(const char* file) const { return baseDir_ + file; }
  void addBackCover();
  void addCover();
  void addLeaf(const Course&);
  void onPage(size_t leaf, lib::PagePhase);
  bool fall(lib::Page&) const;
  /// Returns how many leaves show their back. They are always the first ones.
  size_t turned() const;
  void stack();
  void coverPages();
  void chooseTouchable();
  void paintNear();
  void paint(Leaf&, engine::Color);
  void tellOpened();
  bool touch(engine::TouchEvent&);

  lib::Context& ctx_;
  const std::string baseDir_;
  const engine::Point spine_;
  const engine::TextureRef paper_, front_, shade_;
  const std::shared_ptr<engine::Group> book_ = add<engine::Group>();  // the back cover, and the leaves
  std::vector<Leaf> leaves_;                                          // in reading order, the cover first
  std::shared_ptr<engine::Rectangle> touchBlocker_;
  bool isGrabbed_ = false;
  double grabbedAt_ = 1;  // the `turn` of the held page when the finger came down
  int flipToPageIndex_ = -1;
};

}  // namespace app
