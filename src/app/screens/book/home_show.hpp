#pragma once
// A friend's face in a frame, such as that of a telly, which plays one emotion over and over.
//
//   auto telly = view().add<HomeShow>("assets/images/scene/home/telly.png", HomeShow::Options{.offsetWH = {80, 60}});
//   telly->show("assets/faces/5/data.json", engine::Directory::resource);

#include <string>

#include "app/character/character_part.hpp"

namespace app {

class HomeShow : public engine::Group {
 public:
  struct Options {
    engine::Point offsetXY = {};  // from the picture's middle to that of the window in which the face shows
    engine::Size offsetWH = {};   // by how much the window is smaller than the picture
    std::string aniName = "tv6";
  };

  /// The frame is empty at first.
  HomeShow(const std::string& picture, Options);
  const char* kind() const override { return "home_show"; }

  /// Puts a face into the frame, in place of an earlier one. The document is one for `FaceLoader`; if it holds no face,
  /// the frame is empty.
  void show(const std::string& faceDocument, engine::Directory);

 private:
  const Options options_;
  std::shared_ptr<engine::Container> window_;
};

}  // namespace app
