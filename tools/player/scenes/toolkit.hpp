#pragma once
// The toolkit at work: a face to stick parts on, an album of friends, and a star behind the curtain.

#include "app/screens/my_scene.hpp"

namespace lib {
class ImageButton;
}

namespace scenes {

/// Makes a button that leads behind the curtain to another scene.
std::shared_ptr<lib::ImageButton> newWayTo(lib::Context& owner, const std::string& picture, const std::string& scene);

class ToolkitScene : public app::MyScene {
  void onCreate() override;

  void addAlbum();
  void showPortrait(const std::string& picture, engine::Point from);
  void addFace();
  void addParts();
  void addBin();

  std::weak_ptr<engine::Group> stickers_;
};

/// The scene to which the toolkit's arrow leads. It has a star that flies back when it is dragged away.
class ToolkitNightScene : public app::MyScene {
  void onCreate() override;
};

}  // namespace scenes
