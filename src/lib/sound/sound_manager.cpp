#include "lib/sound/sound_manager.hpp"

#include "engine/run.hpp"
#include "lib/app.hpp"

namespace lib {

namespace {
SoundControllerRef playMusic(std::optional<double> volume = {}) {
  return app().sounds->play("bg",
                            {.volume = volume, .channel = SoundManager::musicChannel, .loops = -1, .fadein = 2000});
}
}  // namespace

void SoundManager::tap() { app().sounds->play("touch"); }

void SoundManager::flip() { app().sounds->play("paging"); }

SoundControllerRef SoundManager::startCommonBg() {
  if (!app().config.music_state) return music_;
  app().log.debug("Background channel " + std::to_string(musicChannel));
  if (app().sounds->live("bg").empty())
    music_ = playMusic();
  else
    restoreCommonBg();
  return music_;
}

void SoundManager::fadeCommonBg(double volume) {
  if (!app().config.music_state) return;
  if (app().sounds->live("bg").empty())
    playMusic(volume);
  else
    engine::run().audio->fade(musicChannel, 500, volume);
}

void SoundManager::restoreCommonBg(double volume) {
  if (app().config.music_state) engine::run().audio->fade(musicChannel, 500, volume);
}

void SoundManager::followMusicState() {
  auto& audio = *engine::run().audio;
  if (audio.isActive(musicChannel))
    audio.fade(musicChannel, 1000, app().config.music_state ? 1 : 0);
  else
    startCommonBg();
}

void SoundManager::stopCommonBg() { engine::run().audio->fadeOut(musicChannel, 1000); }

void SoundManager::stopAll() { app().sounds->stopAll(); }

}  // namespace lib
