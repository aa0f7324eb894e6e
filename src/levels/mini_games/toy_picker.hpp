#pragma once
// The strip at the bottom of the screen from which a game hands out its things. The child pulls a copy out of a cell
// and drops it. Where it belongs it lands, and the cell stays empty; from anywhere else it glides back.

#include "levels/mini_games/mini_game_base.hpp"
#include "lib/controls/picker_view.hpp"

namespace levels {

class ToyPicker : public lib::PickerView {
 public:
  explicit ToyPicker(MiniGameBase& game) : game_(game) { name = "toys"; }
  /// Fills the strip with so many things and puts it at the bottom of the screen. Call it once, after the construction.
  void build(int count);

  /// Where a thing comes to rest.
  struct Landing {
    engine::Point at;                  // in content coordinates
    std::function<void()> onLanded;    // called when the copy is gone
    std::optional<double> width = {};  // if set, it takes on this width on the screen and fades
    bool refills = false;              // its cell can be used again
  };

 protected:
  // Things are numbered from 0.
  /// Adds what a cell shows to a group, centred on its origin and with the thing's name.
  virtual ObjectRef addCell(engine::Group&, int index) = 0;
  /// Adds what is pulled out of the cell.
  virtual ObjectRef addCopy(engine::Group&, int index) = 0;
  /// Shows whether a cell still holds its thing.
  virtual void showFull(engine::DisplayObject& cell, bool full) { cell.setVisible(full); }
  /// Decides on a thing that is dropped with its centre at a point in content coordinates. Nothing sends it back.
  virtual std::optional<Landing> land(int index, engine::Point) = 0;
  /// Plays the sound of a thing that is sent back.
  virtual void soundMiss(engine::Point) { game_.sounds.cancelBlock(); }

  MiniGameBase& game_;

 private:
  struct Cell {
    ObjectRef object;
    bool isFull = true;
  };
  void setFull(int index, bool full);
  ObjectRef onNewItem(engine::DisplayObject& cell) override;
  bool onDragBegan(engine::DisplayObject& copy, engine::TouchEvent&) override;
  void onDragEnded(engine::DisplayObject& copy, engine::TouchEvent&) override;
  void onCellRender(int) override {}

  std::vector<Cell> cells_;
};

/// A card of the strip.
struct ToyCard {
  std::string picture;
  /// Decides on the card when it is dropped at a point in content coordinates. An empty function sends it back always.
  std::function<std::optional<ToyPicker::Landing>(engine::Point)> land = {};
};

/// A strip of cards with a picture on each.
class CardPicker : public ToyPicker {
 public:
  CardPicker(MiniGameBase& game, std::vector<ToyCard> cards) : ToyPicker(game), cards_(std::move(cards)) {}

 private:
  ObjectRef addCell(engine::Group&, int index) override;
  ObjectRef addCopy(engine::Group&, int index) override;
  void showFull(engine::DisplayObject& cell, bool full) override;
  std::optional<Landing> land(int index, engine::Point) override;
  /// A card sounds wrong over a place that waits for another one. Elsewhere it just drops.
  void soundMiss(engine::Point) override;

  const std::vector<ToyCard> cards_;
};

}  // namespace levels
