#include "app/controls/audio_player.hpp"

#include <cmath>

#include "engine/run.hpp"
#include "lib/app.hpp"

namespace app {

AudioPlayer::AudioPlayer(std::string key) : key_(std::move(key)) {
  const auto sound = lib::app().sounds->findSound(key_);
  if (!sound) throw engine::Error("sound is not loaded: " + key_);
  loopTime_ = 0.75 * sound->length();
  loopStart_ = sound->length() > 200 ? 200 : 0;
  frames_ = engine::run().events.listen<engine::FrameEvent>([this](auto& frame) { onFrame(frame.time); });
}

void AudioPlayer::play() {
  constexpr double renewalWindow = 150;
  if (!playing_ && playback_) playback_->resume();
  playing_ = true;
  timeLeft_ = renewalWindow;
  if (playback_ && playback_->isPlaying()) return;
  playback_ = lib::app().sounds->play(key_);
  timePast_ = 0;
  lastTime_.reset();
}

void AudioPlayer::setSpeed(double level) {
  if (!playback_) return;
  playback_->setVolume(std::lerp(engine::run().audio->volume(playback_->channel()), level, 0.2));
}

void AudioPlayer::stop() {
  lib::app().sounds->stop(key_);
  playing_ = false;
  playback_.reset();
}

void AudioPlayer::onFrame(double now) {
  if (!playback_) return;
  const double step = now - lastTime_.value_or(now);
  lastTime_ = now;
  if (!playing_) return;

  timeLeft_ -= step;
  if (timeLeft_ <= 0) {
    playing_ = false;
    playback_->pause();
    return;
  }
  timePast_ += step;
  if (timePast_ >= loopTime_ && playback_->isPlaying()) {
    // Counting on from the loop's start keeps the next jump at the same point of the sound.
    timePast_ = loopStart_;
    engine::run().audio->seek(playback_->channel(), loopStart_);
  }
}

}  // namespace app
