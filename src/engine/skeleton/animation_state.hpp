#pragma once

#include <deque>
#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/skeleton/mixer.hpp"
#include "engine/skeleton/skeleton_data.hpp"

namespace engine::skeleton {

/// One playing of an animation. Keep no pointer to it for longer than until its onDispose.
struct TrackEntry {
  std::shared_ptr<const Animation> animation;  // may be replaced
  bool loop = false;
  double timeScale = 1;
  double trackTime = 0;     // seconds played; writing it jumps there
  double animationEnd = 0;  // length of a pass in seconds
  double delay = 0;         // seconds to wait; in the queue: how long the one before plays first
  TrackEntry* next = nullptr;

  std::function<void(TrackEntry&)> onStart;
  std::function<void(TrackEntry&)> onInterrupt;  // another one takes over
  std::function<void(TrackEntry&)> onComplete;   // at its end; when looping, at the end of each pass
  std::function<void(TrackEntry&)> onEnd;        // shown no longer: faded out or cleared
  std::function<void(TrackEntry&)> onDispose;
  std::function<void(TrackEntry&, const Event&)> onEvent;

 private:
  friend class AnimationState;

  TrackEntry* from = nullptr;  // mixed from this one
  double mixTime = 0, mixDuration = 0;
  double lastTime = 0;   // trackTime as it was left, to notice jumps
  double heard = -1e-6;  // events and passes are told up to here
  bool applied = false, interrupted = false, completed = false, fadesOut = false;
};

/// Plays the animations of a skeleton on tracks that count from 0; a higher track lies over the lower ones.
///
/// What animations moved returns to the setup pose when they end; what they don't touch stays as it was put. An entry
/// that doesn't loop holds its last pose. Callbacks come at the end of a call here; they may play, queue, clear and
/// jump, on this skeleton and on others.
class AnimationState {
 public:
  explicit AnimationState(std::shared_ptr<const SkeletonData> data);
  AnimationState(AnimationState&&) = default;

  /// Plays at once, mixed from what played before. The queue is dropped.
  TrackEntry& set(int track, std::string_view animation, bool loop = false);
  TrackEntry& set(int track, std::shared_ptr<const Animation> animation, bool loop = false);

  /// Plays behind the last one in the queue: when that has played for `delay` seconds, or with a delay up to 0 at its
  /// end (of the running pass) less the mix, plus the delay.
  TrackEntry& add(int track, std::string_view animation, bool loop = false, double delay = 0);
  TrackEntry& add(int track, std::shared_ptr<const Animation> animation, bool loop = false, double delay = 0);

  /// Plays at once, mixed from what played before. The queue follows behind it. Over a playing entry no callback comes
  /// before the next update, so that the new one can be set up first.
  TrackEntry& insert(int track, std::string_view animation, bool loop = false, double delay = 0);

  /// Fades into the setup pose and drops the queue; without a track, everywhere.
  void mixOut(int track, double seconds);
  void mixOut(double seconds);
  /// Ends it at once, queue and all.
  void clear(int track);
  void clear();

  TrackEntry* current(int track);  // null when nothing plays there
  bool isPlaying() const;

  /// Mix times, by the names of the animations; 0 at first.
  void mixAll(double seconds);
  void setMix(std::string_view from, std::string_view to, double seconds);

  void update(double seconds);
  void apply(Skeleton& skeleton);  // always the same one

 private:
  enum class Kind { start, interrupt, complete, end, dispose, event };
  struct Notice {
    Kind kind;
    TrackEntry* entry;
    std::shared_ptr<const Animation> animation;  // keeps the event
    const Event* event;
  };
  struct Mix {
    std::string from, to;
    double seconds;
  };

  std::shared_ptr<const Animation> find(std::string_view animation) const;
  double mixTime(const TrackEntry& from, const TrackEntry& to) const;
  TrackEntry*& at(int track);

  TrackEntry& make(std::shared_ptr<const Animation> animation, bool loop);
  TrackEntry* makeWay(TrackEntry* current);
  void start(TrackEntry*& current, TrackEntry& entry, TrackEntry* from);
  void end(TrackEntry* entry);
  void dropQueue(TrackEntry& entry);
  void advance(TrackEntry*& current, double seconds);
  void play(TrackEntry& entry, double seconds);
  void hear(TrackEntry& entry);
  void hearEvents(TrackEntry& entry, double after, double upTo);

  void notify(Kind kind, TrackEntry& entry) { notices_.push_back({kind, &entry, nullptr, nullptr}); }
  void tell();
  void tell(const Notice& notice);

  std::shared_ptr<const SkeletonData> data_;
  std::shared_ptr<const Animation> nothing_;
  std::vector<TrackEntry*> tracks_;
  std::deque<TrackEntry> entries_;  // never moved
  std::vector<TrackEntry*> unused_;
  double usualMix_ = 0;
  std::vector<Mix> mixes_;
  std::vector<Notice> notices_;
  bool telling_ = false;
  std::vector<Mixer::Layer> layers_;
  Mixer mixer_;
};

}  // namespace engine::skeleton
