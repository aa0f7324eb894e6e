#pragma once

#include <array>
#include <span>
#include <vector>

#include "engine/skeleton/animation.hpp"

namespace engine::skeleton {

class Skeleton;

/// Blends animations into the pose of one skeleton, for `AnimationState`. In each frame, call `begin`, then `addTrack`
/// for each track from the lowest up, and then `finish`.
class Mixer {
 public:
  /// One animation of a track. A track has several while it crossfades.
  struct Layer {
    const Animation* animation;
    double time;   // seconds into the animation
    double share;  // its weight: 0 shows what lies below, and 1 the animation alone
    /// While the share is below 1: by how many degrees each bone turns from what lies below. The mixer keeps them here
    /// from frame to frame. They start with 0.
    std::span<double> turns;
  };

  void begin(Skeleton& skeleton);
  /// Mixes the layers in, the oldest first. The last layer alone decides which attachments are shown.
  void addTrack(Skeleton& skeleton, std::span<const Layer> layers);
  /// Resets to the setup pose whatever was driven in the last frame but not in this one.
  void finish(Skeleton& skeleton);

  /// Tells whether the last frame drove anything, which a further frame would have to reset.
  bool isMoving() const { return moving_; }

 private:
  /// One property that timelines of this kind and target drive. `moves` tells whether any does in this frame, and
  /// `moved` whether it did in the last.
  struct Channel {
    Timeline::Kind kind;
    int target;
    bool inTrack = false, moves = false, moved = false;
    Timeline::Values below{};   // the result of the lower tracks
    Timeline::Values value{};   // the result of the present track so far
    Timeline::Values wanted{};  // what the present layer asks for
  };
  /// The same for the attachment of a slot.
  struct Shown {
    bool moves = false, moved = false;
    double covered = 0;  // the weight of the present track in the slot's deformation
  };

  Channel& channelOf(const Timeline& timeline) {
    return channels_[first_[static_cast<size_t>(timeline.kind)] + timeline.target];
  }
  void openChannels(Skeleton& skeleton, std::span<const Layer> layers);
  void mixIn(Skeleton& skeleton, const Layer& layer);
  void writeChannels(Skeleton& skeleton);
  void showAttachments(Skeleton& skeleton, const Layer& layer);
  void orderSlots(Skeleton& skeleton, const Layer& layer);
  void deform(Skeleton& skeleton, std::span<const Layer> layers);

  std::vector<Channel> channels_;                // of all properties, sorted by kind and then by target
  std::array<size_t, Timeline::kinds> first_{};  // the index of each kind's first channel
  std::vector<Shown> shown_;                     // one for each slot
  std::vector<Channel*> track_;                  // those that the present track drives
  bool orders_ = false, ordered_ = false;  // whether the drawing order is driven in this frame, and was in the last
  bool moving_ = false;
};

}  // namespace engine::skeleton
