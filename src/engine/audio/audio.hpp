#pragma once
// Sounds on channels.
//
//   SoundRef tap = audio.load("assets/audios/tap.mp3");
//   int channel = audio.play(tap, {.volume = 0.5, .onComplete = [](bool playedOut) { ... }});
//   audio.fade(channel, 500, 0.1);
//
// Channels count from 1. The first ones are played on only when asked for by number. Without a sound card all goes on
// silently, ends on the frame clock and calls back. What is asked of a channel that plays nothing does no harm.

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/files/directory.hpp"

namespace engine {

class Files;

/// A sound from a file: whole in memory, or a stream for long music. Can play on several channels at once.
class Sound {
 public:
  ~Sound();
  /// ms
  double length() const { return length_; }

 private:
  friend class Audio;
  Sound() = default;
  std::string path_;     // of a stream
  unsigned buffer_ = 0;  // of a whole sound
  double length_ = 0;
  std::weak_ptr<int> living_;
};
using SoundRef = std::shared_ptr<Sound>;

struct PlayOptions {
  int channel = 0;      // 0: a free one; a given one stops what it plays
  double volume = 1;    // 0 to 1
  int loops = 0;        // repeats; -1: for ever
  double duration = 0;  // ms; 0: all of it
  double fadein = 0;    // ms
  /// Once, in a later turn: true when the sound played out, false when it was stopped.
  std::function<void(bool completed)> onComplete = {};
};

class Audio {
 public:
  /// `silent`: no sound card is asked for.
  Audio(const Files&, bool silent);
  ~Audio();

  static constexpr int channelCount = 32, reservedChannels = 2;

  /// Nothing when the file is missing or damaged.
  SoundRef load(const std::string& file, Directory = Directory::resource);
  SoundRef openStream(const std::string& file, Directory = Directory::resource);

  /// The channel, or 0 when there is no sound or no free channel.
  int play(const SoundRef&, PlayOptions = {});
  /// 0 when all are taken.
  int findFreeChannel() const;
  /// A paused channel is active.
  bool isActive(int channel) const;

  void pause(int channel);
  void resume(int channel);
  void stop(int channel);
  double volume(int channel) const;
  void setVolume(int channel, double volume);
  /// Goes on playing, also at 0.
  void fade(int channel, double time, double volume);
  /// Stops at the end.
  void fadeOut(int channel, double time);
  void seek(int channel, double milliseconds);
  /// Returns the place in the sound that is heard now, in ms: what has been played, less the device's latency. A sound
  /// card advances it in steps of some ms. Returns nothing for a channel that is not active.
  std::optional<double> position(int channel) const;
  void setPitch(int channel, double pitch);
  void setMasterVolume(double);

  /// Once a frame.
  void step(double now);
  /// Lets a silent device play that many ms. `step` does it for each frame; a test calls it for the time that a sound
  /// card plays on while the loop stands still.
  void pull(double milliseconds);
  /// The application goes to the background and returns.
  void suspend();
  void resume();

  /// Sounds that somebody holds.
  int count() const { return *living_; }
  /// What a silent device would have played in the last frame: left and right in turn, 48000 a second.
  const std::vector<float>& mix() const { return mix_; }

 private:
  struct Output;
  struct Channel;
  Channel* active(int channel) const;
  void end(Channel&, bool completed);

  const Files& files_;
  std::shared_ptr<int> living_ = std::make_shared<int>(0);
  std::unique_ptr<Output> output_;
  std::vector<std::unique_ptr<Channel>> channels_;
  std::vector<std::pair<std::function<void(bool)>, bool>> ended_, telling_;
  std::vector<float> mix_;
  double now_ = 0;
};

}  // namespace engine
