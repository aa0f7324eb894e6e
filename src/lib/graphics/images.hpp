#pragma once
// Every picture among the assets by its size, so that no screen states one.
//
//   auto star = app().images->newImageRect(group, "assets/images/scene/result/star.png");

#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/display/sprite.hpp"

namespace lib {

class Images {
 public:
  /// Reads the list that the build makes of the pictures.
  Images();

  /// Nothing for a picture that is not listed.
  std::optional<engine::Size> getImageInfo(const std::string& path) const;
  /// On top of the group. Throws for a picture that is not listed.
  std::shared_ptr<engine::Image> newImageRect(engine::Group&, const std::string& path) const;
  /// Larger by `extra`, with the picture at its own size in the middle: room for an effect that spreads.
  std::shared_ptr<engine::Image> newBorderedImageRect(engine::Group&, const std::string& path, double extra) const;
  /// A listed picture cut into frames by a table of {x, y, width, height, spriteName}. Throws when either is
  /// missing.
  engine::SheetRef getSheet(const std::string& path, const std::string& tablePath) const;
  /// Listed paths that contain the text.
  std::vector<std::string> getImagesPathByPattern(const std::string& text) const;

 private:
  engine::Size listedSize(const std::string& path) const;

  std::map<std::string, engine::Size> list_;
};

}  // namespace lib
