#pragma once
// Pictures on the cards of a list, decoded beside the loop so that turning a page never waits for a file. Those nearest
// to the middle of the screen come first, and one is handed to the graphics card in each frame.
//
//   Thumbnails thumbnails;                                         // one for each visit of a screen
//   thumbnails.add(*card, {work.thumbnail()}, {.box = {530, 650}});
//   thumbnails.finishVisible();                                    // behind the curtain, so that no card opens empty
//
// Without a window each frame waits for its picture, so that a test runs the same way every time.

#include <future>
#include <list>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "engine/display/object.hpp"
#include "engine/files/directory.hpp"
#include "engine/graphics/picture.hpp"

namespace app {

class Thumbnails {
 public:
  struct File {
    std::string name;
    engine::Directory directory = engine::Directory::documents;
    auto operator<=>(const File&) const = default;
  };
  struct Fitting {
    /// The picture is scaled, up or down, to lie inside this box around the origin of its group.
    engine::Size box;
    /// Puts the picture's top edge on the box's, instead of centring it.
    bool alignTop = false;
  };

  Thumbnails();
  Thumbnails(const Thumbnails&) = delete;

  /// Adds an empty group on top of `parent` and returns it. The picture appears in it, as the image "thumbnail", when
  /// it is ready: at once if it was on show until this frame, and never if its file is missing or damaged.
  std::shared_ptr<engine::Group> add(engine::Group& parent, File, Fitting);
  /// Waits for the pictures of all groups that are on the screen now, and shows them.
  void finishVisible();

 private:
  struct Request {
    std::shared_ptr<engine::Group> place;
    File file;
    Fitting fitting;
  };
  struct Job {
    Request request;
    std::future<std::optional<engine::Picture>> picture;
  };

  void step();
  void startJobs();
  /// Waits for the oldest job. Returns the image that it added, or null.
  std::shared_ptr<engine::DisplayObject> finishJob();
  static std::shared_ptr<engine::DisplayObject> show(const Request&, const engine::TextureRef&);

  std::vector<Request> waiting_;
  std::list<Job> jobs_;
  std::map<File, engine::TextureRef> shown_;
  engine::ScopedSubscription frames_;
};

}  // namespace app
