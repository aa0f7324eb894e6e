#pragma once
// The built cars of the car game. A car is a folder with a document, "data.json", and a picture of its body,
// "body.png", which shows neither the wheels nor the blocks that come alive.
//
//   {"version": 1, "info": [{"name", "x", "y", "xScale", "yScale", "rotation"}, ...]}     one for each block, the
//   lowest first
//
// Places are in the size in which the blocks are drawn; the game shows a car at `Config::game.carScale` of it. A wheel
// below the first other block lies behind the body.

#include <optional>
#include <string>
#include <vector>

#include "app/character/character_source.hpp"
#include "engine/core/geometry.hpp"

namespace app {

/// Where a built car lies: among the assets, or in the folder of a saved work.
using CarSource = CharacterSource;

/// A kind of block, such as "wheels-round-nil-2": category, item, sub-item and number.
struct CarBlock {
  enum class Type { body, wheel, paster };

  std::string name;

  /// Returns the parts of its name, at least four.
  std::vector<std::string> getBlockInfo() const;
  /// A paster is stuck onto the body and does not count for its size.
  Type getBlockType() const;
  /// Whether it is a wheel that is no circle.
  bool checkEllipticalWheel() const;
  /// Returns the path of its picture among the assets.
  std::string getBlockPath() const;
};

struct CarDocument {
  struct Element {
    CarBlock block;
    engine::Point position = {};
    double xScale = 1, yScale = 1, rotation = 0;
  };
  std::vector<Element> info = {};

  /// Returns nothing when the document is missing or damaged. An element with a damaged value or an unknown block is
  /// left out.
  [[nodiscard]] static std::optional<CarDocument> load(const CarSource&);
};

/// Returns the app's own cars.
std::vector<CarSource> sampleCars();

/// Returns the names of the numbered roads, in their order. The build lists them.
std::vector<std::string> carLevels();

/// The blocks that wait in the gift boxes of the roads. "lock.data" maps their names to true as long as they do.
struct Gifts {
  static std::vector<CarBlock> locked();
  /// Notes that the child has found a gift. If that fails, the child has seen an alert, and the gift will come again.
  [[nodiscard]] static bool unlock(const CarBlock&);
};

}  // namespace app
