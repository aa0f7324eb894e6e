#include "lib/sound/sound_list.hpp"

#include <algorithm>

#include "engine/core/calls.hpp"
#include "engine/run.hpp"
#include "lib/app.hpp"

namespace lib {

void SoundController::pause() {
  if (live_) engine::run().audio->pause(channel_);
}

void SoundController::resume() {
  if (live_) engine::run().audio->resume(channel_);
}

void SoundController::stop() {
  if (live_) engine::run().audio->stop(channel_);
  live_ = false;
}

bool SoundController::isPlaying() const { return live_ && engine::run().audio->isActive(channel_); }

void SoundController::fade(double time, double volume) {
  if (live_) engine::run().audio->fade(channel_, time, volume);
}

void SoundController::setVolume(double volume) {
  if (live_) engine::run().audio->setVolume(channel_, volume);
}

void SoundController::setSpeed(double speed) {
  if (live_) engine::run().audio->setPitch(channel_, speed);
}

SoundList::SoundList(SoundTable fixed, SoundTable dynamic) : fixed_(std::move(fixed)), dynamic_(std::move(dynamic)) {}

void SoundList::loadSounds() {
  for (const auto& [key, entry] : fixed_) loadFile(entry);
}

void SoundList::eachDynamic(const std::string& fragment,
                            const std::function<void(const std::string&, SoundEntry&)>& call) {
  if (fragment.empty()) throw engine::Error("name cannot be nil");
  for (auto& [key, entry] : dynamic_)
    if (key.find(fragment) != key.npos) call(key, entry);
}

void SoundList::dynamicLoadSounds(const std::string& fragment) {
  eachDynamic(fragment, [this](auto& key, auto&) { load(key); });
}

void SoundList::removeDynamicSounds(const std::string& fragment) {
  eachDynamic(fragment, [this](auto& key, auto&) { remove(key); });
}

void SoundList::stopDynamicSounds(const std::string& fragment) {
  eachDynamic(fragment, [this](auto& key, auto&) { stop(key); });
}

void SoundList::pauseDynamicSounds(const std::string& fragment) {
  eachDynamic(fragment, [this](auto& key, auto&) { pause(key); });
}

void SoundList::resumeDynamicSounds(const std::string& fragment) {
  eachDynamic(fragment, [this](auto& key, auto&) { resume(key); });
}

void SoundList::addAudioSource(const std::string& key, SoundEntry entry) { dynamic_[key] = std::move(entry); }

void SoundList::load(const std::string& key) {
  const auto entry = dynamic_.find(key);
  if (entry == dynamic_.end()) return;
  ++loads_[key];
  loadFile(entry->second);
}

void SoundList::remove(const std::string& key) {
  const auto entry = dynamic_.find(key);
  if (entry == dynamic_.end()) return;
  if (const auto loads = loads_.find(key); loads != loads_.end()) {
    if (--loads->second > 0) return;
    loads_.erase(loads);
  }
  stop(key);
  if (!isShared(key)) files_.erase(entry->second.file);
}

void SoundList::loadFile(const SoundEntry& entry) {
  auto& sound = files_[entry.file];
  if (sound) return;
  auto& audio = *engine::run().audio;
  sound = entry.stream ? audio.openStream(entry.file) : audio.load(entry.file);
  if (!sound) files_.erase(entry.file);
}

bool SoundList::isShared(const std::string& key) const {
  const std::string& file = dynamic_.at(key).file;
  const auto names = [&](auto& other) { return other.second.file == file && other.first != key; };
  return std::any_of(fixed_.begin(), fixed_.end(), names) ||
         std::any_of(dynamic_.begin(), dynamic_.end(),
                     [&](auto& other) { return names(other) && loads_.contains(other.first); });
}

const SoundEntry* SoundList::getInfo(const std::string& key) const {
  for (auto* table : {&fixed_, &dynamic_})
    if (const auto found = table->find(key); found != table->end()) return &found->second;
  return nullptr;
}

engine::SoundRef SoundList::findSound(const std::string& key) const {
  const SoundEntry* entry = getInfo(key);
  const auto found = entry ? files_.find(entry->file) : files_.end();
  return found == files_.end() ? nullptr : found->second;
}

SoundControllerRef SoundList::play(const std::string& key, SoundOptions options) {
  const SoundEntry* entry = getInfo(key);
  if (!entry) throw engine::Error("cannot find sound " + key);
  const bool isFixed = fixed_.contains(key);
  if (isFixed) {
    loadFile(*entry);
  } else if (!findSound(key)) {
    app().log.info("The sound " + key + " is silent, because nobody has loaded it");
  }

  auto controller = std::make_shared<SoundController>(key, options.volume.value_or(entry->volume));
  const auto end = [controller, callback = std::move(options.callback)](bool completed) {
    controller->live_ = false;
    if (callback) callback(completed);
    app().log.debug("Clear channel: " + std::to_string(controller->channel_) + ", id: " + controller->id);
  };
  const int channel = engine::run().audio->play(findSound(key), {.channel = options.channel.value_or(entry->channel),
                                                                 .volume = controller->initVolumn,
                                                                 .loops = options.loops,
                                                                 .duration = options.duration.value_or(entry->duration),
                                                                 .fadein = options.fadein,
                                                                 .onComplete = end});
  if (channel == 0) return isFixed ? controller : nullptr;
  for (auto& other : live_)
    if (other->channel_ == channel) other->live_ = false;
  std::erase_if(live_, [](auto& other) { return !other->live_; });
  controller->channel_ = channel;
  controller->live_ = true;
  return live_.emplace_back(controller);
}

SoundControllerRef SoundList::playIfNotPlaying(const std::string& key, SoundOptions options) {
  return isPlaying(key) ? nullptr : play(key, std::move(options));
}

std::vector<SoundControllerRef> SoundList::live(const std::string& key) const {
  std::vector<SoundControllerRef> found;
  std::copy_if(live_.begin(), live_.end(), std::back_inserter(found),
               [&](auto& c) { return c->isPlaying() && c->id == key; });
  return found;
}

std::vector<SoundControllerRef> SoundList::findChannelHandle(int channel) const {
  std::vector<SoundControllerRef> found;
  std::ranges::copy_if(live_, std::back_inserter(found),
                       [&](auto& c) { return c->isPlaying() && c->channel() == channel; });
  return found;
}

bool SoundList::isPlaying(const std::string& key) const {
  return std::any_of(live_.begin(), live_.end(), [&](auto& c) { return c->id == key && c->isPlaying(); });
}

void SoundList::stop(const std::string& key) {
  for (auto& controller : live(key)) controller->stop();
}

void SoundList::pause(const std::string& key) {
  for (auto& controller : live(key)) controller->pause();
}

void SoundList::resume(const std::string& key) {
  for (auto& controller : live(key)) controller->resume();
}

void SoundList::stopAll(std::initializer_list<int> except) {
  for (int channel = 1; channel <= engine::Audio::channelCount; ++channel) {
    if (std::ranges::count(except, channel) || !engine::run().audio->isActive(channel)) continue;
    app().log.debug("Stop channel ------------> " + std::to_string(channel));
    engine::run().audio->stop(channel);
  }
}

}  // namespace lib
