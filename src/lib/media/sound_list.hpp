#pragma once
// Sounds by key. Static ones can always be played; dynamic ones belong to a screen, which loads them by a fragment of
// their keys when it opens and removes them when it closes.
//
//   sounds.dynamicLoadSounds("gallery");
//   auto shutter = sounds.play("gallery_camera", {.volume = 0.5});
//   shutter->stop();

#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/audio/audio.hpp"

namespace lib {

struct SoundEntry {
  std::string file;     // below the resource directory
  double volume = 1;    // unless the caller gives one
  bool stream = false;  // for long music
  double duration = 0;  // ms; 0: all of it
  int channel = 0;      // 0: a free one
};
using SoundTable = std::map<std::string, SoundEntry>;

struct SoundOptions {
  std::optional<double> volume = {}, duration = {};
  std::optional<int> channel = {};
  int loops = 0;  // -1: for ever
  double fadein = 0;
  /// Once: true when the sound played out, false when it was stopped.
  std::function<void(bool completed)> callback = {};
};

/// Steers one play. Does nothing any more once its sound has ended.
class SoundController {
 public:
  const std::string id;  // the key
  const double initVolume;

  SoundController(std::string key, double volume) : id(std::move(key)), initVolume(volume) {}
  /// 0: none was free.
  int channel() const { return channel_; }
  void pause();
  void resume();
  void stop();
  bool isPlaying() const;
  void fade(double time, double volume);
  void setVolume(double);
  /// 1 is normal.
  void setSpeed(double);

 private:
  friend class SoundList;
  int channel_ = 0;
  bool live_ = false;
};
using SoundControllerRef = std::shared_ptr<SoundController>;

class SoundList {
 public:
  SoundList(SoundTable fixed, SoundTable dynamic);

  /// Counts: a sound that two screens load goes with the last one.
  void dynamicLoadSounds(const std::string& fragment);
  /// Stops them too. A file that another key names stays loaded.
  void removeDynamicSounds(const std::string& fragment);
  void stopDynamicSounds(const std::string& fragment);
  void pauseDynamicSounds(const std::string& fragment);
  void resumeDynamicSounds(const std::string& fragment);
  /// Adds a dynamic key or replaces one; `load` and `remove` handle it alone.
  void addAudioSource(const std::string& key, SoundEntry);
  void load(const std::string& key);
  void remove(const std::string& key);

  /// Nothing for a dynamic key that is not loaded, and when no channel is free for it.
  SoundControllerRef play(const std::string& key, SoundOptions = {});
  SoundControllerRef playIfNotPlaying(const std::string& key, SoundOptions = {});
  bool isPlaying(const std::string& key) const;
  void stop(const std::string& key);
  void pause(const std::string& key);
  void resume(const std::string& key);
  /// Every channel but the given one.
  void stopAll(int except = 0);

  const SoundEntry* getInfo(const std::string& key) const;
  /// Is this a static key, or a dynamic one that is loaded?
  bool canPlay(const std::string& key) const { return fixed_.contains(key) || findSound(key); }
  /// The loaded sound of a key.
  engine::SoundRef findSound(const std::string& key) const;
  /// Controllers of a key whose sounds have not ended.
  std::vector<SoundControllerRef> live(const std::string& key) const;

 private:
  void loadFile(const SoundEntry&);
  bool isShared(const std::string& key) const;
  template <class F>
  void eachDynamic(const std::string& fragment, F);

  SoundTable fixed_, dynamic_;
  std::map<std::string, engine::SoundRef> files_;
  std::map<std::string, int> loads_;  // of dynamic keys
  std::vector<SoundControllerRef> live_;
};

}  // namespace lib
