#pragma once
// Packs pictures into one sprite sheet, which `Images::getSheet` can read.
//
//   SpritePacker packer("faces", Directory::documents);
//   packer.addImages(faces);
//   packer.pack();
//   if (auto written = packer.write_sprite_file(); !written) log.error(written.error);

#include <span>
#include <string>
#include <vector>

#include "engine/display/shapes.hpp"
#include "engine/files/files.hpp"

namespace lib {

/// Finds places for boxes without overlap, in as small an area as is quickly found. The result tells the top left
/// corner of each box, in their order, and the size of the whole.
struct PackedBoxes {
  std::vector<engine::Point> places;
  engine::Size size;
};
PackedBoxes packBoxes(std::span<const engine::Size>);

class SpritePacker {
 public:
  /// The files are `filename` + ".png" and ".json". `padding` is the room between two pictures, in units.
  explicit SpritePacker(std::string filename, engine::Directory fileRoot = engine::Directory::documents,
                        double padding = 8)
      : filename_(std::move(filename)), fileRoot_(fileRoot), padding_(padding) {}

  /// Takes an object out of its group. Its name becomes that of its frame; one without a name gets a random one.
  void addImage(const std::shared_ptr<engine::DisplayObject>&);
  void addImages(std::span<const std::shared_ptr<engine::DisplayObject>>);
  /// Gives every picture its place.
  void pack();
  /// Returns the size of the sheet, which is 0 until it is packed.
  engine::Size size() const { return size_; }
  /// Writes the picture, with one pixel for each unit, and the table of its frames.
  [[nodiscard]] engine::Result write_sprite_file() const;

 private:
  const std::string filename_;
  const engine::Directory fileRoot_;
  const double padding_;
  std::shared_ptr<engine::Group> group_ = std::make_shared<engine::Group>();
  engine::Size size_;
};

}  // namespace lib
