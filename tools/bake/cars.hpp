#pragma once

#include "assets.hpp"
#include "list.hpp"

namespace bake {

/// The sample cars of the car game.
///   car KEY BLOCK@X,Y BLOCK@X,Y*SCALE ...
/// The lowest block comes first. A wheel below the first other block lies behind the body. A negative scale mirrors.
class Cars {
 public:
  explicit Cars(const std::vector<Line>& lines);

  /// Orders each car's "body.png", without its wheels and without the blocks that come alive in the game. The pictures
  /// of the blocks must have been rendered.
  void orderPictures(Assets& assets) const;
  void writeDocuments(Assets& assets) const;

 private:
  struct Block {
    std::string name;
    double x = 0, y = 0, scale = 1;

    /// Returns the path of its picture.
    std::string picture() const;
    bool isWheel() const { return name.starts_with("wheels-"); }
    bool comesAlive() const;
  };
  struct Car {
    std::string key, place;
    std::vector<Block> blocks;
  };

  /// Orders a picture that shows some blocks in the box that the others around them fill.
  static void orderPicture(const std::string& path, const std::vector<Block>& shown, const std::vector<Block>& box,
                           Assets& assets);

  std::vector<Car> cars_;
};

}  // namespace bake
