#include "app/games/dancing/beat_target.hpp"

#include <algorithm>
#include <array>
#include <cmath>

#include "engine/run.hpp"
#include "engine/touch/touch.hpp"
#include "lib/app.hpp"
#include "lib/graphics/color.hpp"
#include "lib/graphics/images.hpp"

namespace app::dancing {
namespace {

// The moments of a target's life, in ms from its beat.
constexpr double growsAt = -900, readyAt = -50, bouncesAt = -30, fadesAt = 270, goneAt = 570;
constexpr double afterTapTime = 500;  // ms for which a tapped target stays

double targetScale(double time) {
  using enum engine::Easing;
  constexpr double tiny = 0.01, swollen = 1.3;
  const auto share = [time](double from, double to) { return std::clamp((time - from) / (to - from), 0.0, 1.0); };
  if (time < readyAt) return std::lerp(tiny, 1.0, share(growsAt, readyAt));
  if (time < fadesAt) return std::lerp(swollen, 1.0, engine::ease(outElastic, share(bouncesAt, fadesAt)));
  return std::lerp(1.0, tiny, engine::ease(inExpo, share(fadesAt, goneAt)));
}

}  // namespace

BeatTarget::Pictures::Pictures()
    : faces(lib::app().images->getSheet("assets/images/sprite/smile.png", "assets/images/sprite/sheet/smile.json")),
      dot(engine::run().textures->load("assets/images/scene/game/dot.png")),
      glow(engine::run().textures->load("assets/images/scene/game/bombGlow.png")) {
  if (!dot || !glow) throw engine::Error("cannot load the pictures of the beat targets");
}

BeatTarget::BeatTarget(lib::Context& ctx, const Pictures& pictures, const TargetPlace& place, double beatTime,
                       Group& glowGroup)
    : place(place), ctx_(ctx), pictures_(pictures), glowGroup_(glowGroup), beatTime_(beatTime) {
  name = lib::gestureName(place.move);
  setPosition(place.position);
  const auto touchArea = add<engine::Image>(pictures.dot);  // larger than the face
  touchArea->setVisible(false);
  touchArea->setHitTestable(true);
  face_ = add<engine::Sprite>(pictures.faces,
                              std::vector<engine::Sprite::Sequence>{{.name = "smile", .frames = {1, 2, 3, 4, 5}}});
  setLook(Look::growing);
  // A target that has been tapped lets touches through to its neighbour, which it may overlap.
  listen<engine::TouchEvent>([this](engine::TouchEvent& touch) {
    if (touch.phase != engine::TouchPhase::began || isTapped()) return false;
    tap();
    return true;
  });
}

void BeatTarget::setLook(Look look) {
  static constexpr std::array names{"good", "perfect", "ready", "wrong", "growing"};
  look_ = look;
  face_->setFrame(static_cast<int>(look));
  face_->name = names[face_->frame() - 1];
}

void BeatTarget::update(double songTime) {
  if (isTapped()) return;
  const double time = songTime - beatTime_;
  if (time >= goneAt) return remove();
  if (time >= readyAt && look_ == Look::growing) setLook(Look::ready);
  bouncing_ = time >= bouncesAt && time < fadesAt;
  setScale(targetScale(time));
}

void BeatTarget::tap() {
  lib::SoundList& sounds = *lib::app().sounds;
  setScale(1);
  ctx_.timerMgr.setTimeout(afterTapTime, guard([this] { remove(); }));
  if (look_ == Look::growing) {
    setLook(Look::wrong);
    sounds.play("game_wrong");
    return;
  }
  setLook(bouncing_ ? Look::perfect : Look::good);
  sounds.play(bouncing_ ? "game_perfect" : "game_correct");
  glow();
  dispatch(Hit{});
}

void BeatTarget::glow() {
  const auto glow = glowGroup_.add<engine::Image>(pictures_.glow);
  glow->name = "glow";
  glow->setPosition(position());
  glow->setColor(lib::hexColor(place.glowColor));
  ctx_.transMgr.to(*glow, {.time = afterTapTime,
                           .easing = engine::Easing::outExpo,
                           .xScale = 3,
                           .yScale = 3,
                           .alpha = 0,
                           .onComplete = [](DisplayObject& faded) { faded.remove(); }});
}

}  // namespace app::dancing
