#include "server/network_fail_tips.hpp"

#include "engine/display/text.hpp"
#include "engine/run.hpp"
#include "lib/app.hpp"
#include "lib/controls/image_button.hpp"
#include "lib/graphics/color.hpp"
#include "lib/graphics/display_ext.hpp"
#include "lib/graphics/images.hpp"
#include "lib/sound/sound_manager.hpp"

namespace server::Tips {
namespace {

constexpr const char* tipName = "tip";

/// Returns at most so many bytes from the start of a UTF-8 text, without cutting a character in two.
std::string beginningOf(const std::string& text, size_t bytes) {
  if (text.size() <= bytes) return text;
  while (bytes > 0 && (text[bytes] & 0xc0) == 0x80) --bytes;
  return text.substr(0, bytes);
}

}  // namespace

void create(const std::string& text, const Images& files, const lib::Callback<>& cancelCall) {
  auto& stage = *engine::run().stage;
  if (stage.find(tipName)) return;
  const auto& screen = lib::app().screen;
  const auto& images = *lib::app().images;
  const auto tip = std::make_shared<engine::Group>();
  tip->name = tipName;
  lib::addDimmer(*tip);
  const auto card = tip->add<engine::Group>();
  card->setPosition(screen.cx, screen.cy);

  const auto frame = images.newImageRect(*card, files.frame);
  const auto icon = images.newImageRect(*card, files.icon);
  icon->setY(-0.06 * frame->height());

  // A child sees a cloud that rains. The words are for parents.
  const auto message = card->add<engine::Text>(beginningOf(text, 39), 0, 0.33 * frame->height(),
                                               engine::Font::systemBold, 0.025 * screen.w);
  message->name = "message";
  message->setColor(lib::hexColor("#3b3b3bff"));
  if (message->width() > 0) message->setScale(0.5 * frame->width() / message->width());

  const auto onEvent = [tip = tip.get(), cancelCall](lib::ButtonEvent event) {
    // The tip may outlive its screen, so it can't use that screen's sound manager.
    if (event.phase == lib::ButtonPhase::press) lib::SoundManager().tap();
    if (event.phase != lib::ButtonPhase::release) return;
    const auto closed = cancelCall;  // a copy, because this function goes with the tip
    tip->remove();
    closed();
  };
  const auto close = lib::ui::newButton({.image = files.close, .overScale = 0.95, .onEvent = onEvent});
  close->name = "close";
  close->setPosition(0.5 * frame->width() - 0.1 * close->face->width(),
                     -0.5 * frame->height() + 0.1 * close->face->height());
  card->insert(close);
  stage.insert(tip);
}

}  // namespace server::Tips
