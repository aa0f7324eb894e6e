#include "app/games/hide_and_seek/shelter.hpp"

#include "app/games/hide_and_seek/sounds.hpp"
#include "app/layout/layout_node.hpp"

namespace app::hide_and_seek {

Shelter::Shelter(lib::Context& ctx, Kind kind, engine::DisplayObject& cover, engine::Shape& frame,
                 engine::Group& placeholder)
    : ctx_(ctx),
      cover_(cover),
      frame_(frame),
      placeholder_(placeholder),
      isDoor_(kind == Kind::door),
      showPos_(cover.x()),
      hidePos_(cover.x() - (isDoor_ ? 0.6 : 0.65) * cover.width()) {
  frame_.setFilled(false);
}

void Shelter::admit(SpineMonster& role) {
  const LayoutElement& info = infoOf(placeholder_);
  role.setScale(role.scaleToFit({info.width, info.height}));
  // A low character stands on the sill, which covers the foot of the placeholder.
  constexpr double sillHeight = 50;
  role.setY(std::max(0.0, (info.height - role.initRect().height * role.yScale()) / 2 - sillHeight));
  placeholder_.insert(role.ref());
}

void Shelter::open(lib::Callback<> onOpen) {
  playTogether(isDoor_ ? "open_door" : "open_curtain");
  frame_.setFilled(true);
  slide(hidePos_, std::move(onOpen));
}

void Shelter::close(lib::Callback<> onClosed) {
  playTogether(isDoor_ ? "close_door" : "close_curtain");
  slide(showPos_, [this, onClosed = std::move(onClosed)] {
    frame_.setFilled(false);
    onClosed();
  });
}

void Shelter::slide(double x, lib::Callback<> then) {
  ctx_.transMgr.cancel(cover_);
  const auto onComplete = [then](auto&) { then(); };
  ctx_.transMgr.to(cover_, {.time = 300, .easing = engine::Easing::outQuad, .x = x, .onComplete = onComplete});
}

}  // namespace app::hide_and_seek
