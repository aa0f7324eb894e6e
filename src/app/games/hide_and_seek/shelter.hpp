#pragma once
// A hiding place: a window with its curtain, or the door.

#include "app/character/spine_monster.hpp"
#include "engine/display/shapes.hpp"
#include "lib/context.hpp"
#include "lib/core/callback.hpp"

namespace app::hide_and_seek {

class Shelter {
 public:
  enum class Kind { window, door };

  /// The three objects are elements of the layout: the curtain or door leaf, the opening that takes the taps, and the
  /// placeholder in which a character stands. The cover is closed where it stands now.
  Shelter(lib::Context&, Kind, engine::DisplayObject& cover, engine::Shape& frame, engine::Group& placeholder);

  engine::DisplayObject& frame() const { return frame_; }
  /// Puts the character inside, shrunk to fit.
  void admit(SpineMonster&);

  /// These two slide the cover, with its sound, and call back when it has arrived.
  void open(lib::Callback<> onOpen = {});
  void close(lib::Callback<> onClosed = {});

 private:
  void slide(double x, lib::Callback<> then);

  lib::Context& ctx_;
  engine::DisplayObject& cover_;
  engine::Shape& frame_;  // behind the closed cover it has no fill, which saves drawing it
  engine::Group& placeholder_;
  const bool isDoor_;
  const double showPos_, hidePos_;  // the cover's x when it is closed and when it is open
};

}  // namespace app::hide_and_seek
