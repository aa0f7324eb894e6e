#pragma once
// Plays sounds by key: `app().sounds`. A fixed sound can always be played, and is loaded at its first use. A dynamic
// sound must be loaded first. A screen loads all whose keys contain some fragment when it opens, and removes them when
// it closes; a `SoundSet` does both. Times are in ms, and volumes go from 0 to 1.
//
//   sounds.dynamicLoadSounds("gallery");
//   auto shutter = sounds.play("gallery_camera", {.volume = 0.5});
//   shutter->stop();

#include <functional>
#include <initializer_list>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/audio/audio.hpp"

namespace lib {

/// The file of a key, and the defaults for playing it.
struct SoundEntry {
  std::string file;  // relative to the resource directory
  double volume = 1;
  bool stream = false;  // decodes while playing, for long music
  double duration = 0;  // the sound ends after this time; 0 plays all of it
  int channel = 0;      // 0 takes a free channel
};
using SoundTable = std::map<std::string, SoundEntry>;

/// Volume, duration and channel come from the key's `SoundEntry` unless they are given here.
struct SoundOptions {
  std::optional<double> volume = {}, duration = {};
  std::optional<int> channel = {};
  int loops = 0;      // repeats after the first time; -1 repeats for ever
  double fadein = 0;  // the time in which the volume rises from 0
  /// Called once, with true if the sound played to its end and false if it was stopped. It is not called if the sound
  /// never started.
  std::function<void(bool completed)> callback = {};
};

/// Controls one playback of a sound. Once that has ended it does nothing, so it never disturbs the channel's next
/// sound.
class SoundController {
 public:
  const std::string id;  // the sound's key
  const double initVolumn;

  SoundController(std::string key, double volume) : id(std::move(key)), initVolumn(volume) {}
  /// Returns 0 if the sound never started.
  int channel() const { return channel_; }
  void pause();
  void resume();
  void stop();
  /// A paused sound counts as playing.
  bool isPlaying() const;
  void fade(double time, double volume);
  void setVolume(double);
  /// Multiplies speed and pitch; 1 is normal.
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

  /// Loads all fixed sounds now, so that none is loaded while something moves.
  void loadSounds();

  // These act on every dynamic sound whose key contains the fragment. They throw for an empty fragment.
  void eachDynamic(const std::string& fragment, const std::function<void(const std::string& key, SoundEntry&)>&);
  void dynamicLoadSounds(const std::string& fragment);
  void removeDynamicSounds(const std::string& fragment);
  void stopDynamicSounds(const std::string& fragment);
  void pauseDynamicSounds(const std::string& fragment);
  void resumeDynamicSounds(const std::string& fragment);

  /// Adds a dynamic key or replaces one, without loading it.
  void addAudioSource(const std::string& key, SoundEntry);
  /// Loads one dynamic sound. Loads are counted, so a sound that two screens load stays until both have removed it.
  void load(const std::string& key);
  /// Undoes one load. The last one stops the sound and frees its file, unless a fixed or a loaded key names the same
  /// file.
  void remove(const std::string& key);

  /// Starts a sound, and throws for an unknown key. If the sound is not loaded or no channel is free, it returns null
  /// for a dynamic key, and a controller that does nothing for a fixed one.
  SoundControllerRef play(const std::string& key, SoundOptions = {});
  /// Returns null if the key is playing already.
  SoundControllerRef playIfNotPlaying(const std::string& key, SoundOptions = {});
  /// A paused sound counts as playing.
  bool isPlaying(const std::string& key) const;
  /// These act on every playback of the key.
  void stop(const std::string& key);
  void pause(const std::string& key);
  void resume(const std::string& key);
  /// Stops all channels but the given ones.
  void stopAll(std::initializer_list<int> except = {});

  /// Returns null for an unknown key.
  const SoundEntry* getInfo(const std::string& key) const;
  /// Tells whether this is a fixed key, or a dynamic one that is loaded.
  bool canPlay(const std::string& key) const { return fixed_.contains(key) || findSound(key); }
  /// Returns the sound of a key, or null if it is not loaded.
  engine::SoundRef findSound(const std::string& key) const;
  /// Returns the controllers of all playbacks of a key that have not ended.
  std::vector<SoundControllerRef> live(const std::string& key) const;
  /// Returns the controllers of what plays on a channel: one or none.
  std::vector<SoundControllerRef> findChannelHandle(int channel) const;

 private:
  void loadFile(const SoundEntry&);
  /// Tells whether a fixed key, or another one that is loaded, names the same file as this dynamic one.
  bool isShared(const std::string& key) const;

  SoundTable fixed_, dynamic_;
  std::map<std::string, engine::SoundRef> files_;  // the loaded sounds, by file
  std::map<std::string, int> loads_;               // how often each dynamic key is loaded
  std::vector<SoundControllerRef> live_;
};

}  // namespace lib
