#pragma once
// A panel with characters to choose from, in pages of two rows, the newest first. Around its middle it has a
// background, and below the cells the number of the page.
//
//   auto gallery = view().add<Gallery>(*this, GalleryOptions{.column = 3});
//   gallery->listen<Gallery::Select>([this](auto& event) { invite(event.work.source()); });

#include <optional>
#include <string>
#include <vector>

#include "app/controls/thumbnails.hpp"
#include "app/works/works.hpp"
#include "lib/context.hpp"
#include "lib/controls/pager_slide_view.hpp"

namespace app {

struct GalleryOptions {
  std::optional<std::vector<Work>> items = {};  // shown in place of all saved works
  int column = 2;
  std::string cellImage = "assets/psd/gallery/images/frame.png";
  std::string pageImage = "assets/images/scene/game/scrollviewBkg.png";
  double width = 0, height = 0;  // of a page; 0 takes those of its image
};

class Gallery : public engine::Group {
 public:
  /// A work was tapped.
  struct Select {
    Work work;
  };

  /// The context plays its sounds. Swipes are heard on `touchRegion`, which may be larger than the panel; with null, on
  /// the cells.
  Gallery(lib::Context&, GalleryOptions, engine::DisplayObject* touchRegion = nullptr);

  /// Waits for the pictures that are on the screen. Call it once the panel has its place, so that no card opens empty.
  void finishVisible() { thumbnails_.finishVisible(); }
  /// Returns the size of the background.
  engine::Size size() const { return size_; }

 private:
  void addGrid(engine::DisplayObject* touchRegion);
  std::shared_ptr<engine::DisplayObject> newCell(const lib::PagerSlideViewCell&);

  lib::Context& ctx_;
  const GalleryOptions options_;
  const std::vector<Work> works_;
  engine::Size size_;
  Thumbnails thumbnails_;
};

}  // namespace app
