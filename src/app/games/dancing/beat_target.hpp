#pragma once
// A face that asks for a tap on a beat. It lives by the song's clock, in ms from its beat:
//
//   -900   it grows, asleep       a tap is wrong
//    -50   it wakes up            a tap is good
//    -30   it bounces             a tap is perfect
//    270   it shrinks away        a tap is good
//    570   it is gone

#include "engine/display/sprite.hpp"
#include "lib/context.hpp"
#include "lib/touch/gesture.hpp"

namespace app::dancing {

/// Where a target can appear, and the move that a hit on it asks for.
struct TargetPlace {
  lib::Gesture move;
  engine::Point position;  // in content coordinates
  const char* glowColor;
};

class BeatTarget : public engine::Group {
 public:
  /// Dispatched at a good or a perfect tap.
  struct Hit {};

  /// The pictures of all targets. Whoever holds them keeps them loaded between two targets.
  struct Pictures {
    Pictures();
    engine::SheetRef faces;
    engine::TextureRef dot, glow;
  };

  /// The glow of a hit goes into `glowGroup`. All references must outlive the target's time on the screen.
  BeatTarget(lib::Context&, const Pictures&, const TargetPlace&, double beatTime, Group& glowGroup);

  /// Shows it as it is at that time of the song, or removes it when it is over. Once tapped, it ends by itself.
  void update(double songTime);

  const TargetPlace& place;

 private:
  /// The values are the numbers of the frames in the sheet of faces.
  enum class Look { good = 1, perfect, ready, wrong, growing };

  void setLook(Look);
  bool isTapped() const { return look_ != Look::growing && look_ != Look::ready; }
  void tap();
  void glow();

  lib::Context& ctx_;
  const Pictures& pictures_;
  Group& glowGroup_;
  const double beatTime_;
  std::shared_ptr<engine::Sprite> face_;
  Look look_ = Look::growing;
  bool bouncing_ = false;
};

}  // namespace app::dancing
