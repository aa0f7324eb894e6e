#pragma once

#include <span>
#include <vector>

#include "engine/skeleton/animation.hpp"

namespace engine::skeleton {

class Skeleton;

/// Lays animations over each other into the pose of one skeleton. In each frame: begin, the tracks from the lowest on,
/// finish, which puts back into the setup pose what moved before and no longer does.
class Mixer {
 public:
  struct Layer {
    const Animation* animation;
    double time;
    double share;  // 0 shows what lies below, 1 the animation
  };

  void begin(Skeleton& skeleton);
  /// The last layer alone says which attachments are shown.
  void addTrack(Skeleton& skeleton, std::span<const Layer> layers);
  void finish(Skeleton& skeleton);

  bool isMoving() const { return moving_; }

 private:
  struct Channel {
    bool inTrack = false, moves = false, moved = false;
    Timeline::Values below{}, value{}, wanted{};
  };
  struct Shown {
    bool moves = false, moved = false;
    double covered = 0;  // the share of its deformation that the track at hand decides
  };

  size_t indexOf(const Timeline& timeline) const;
  void deform(Skeleton& skeleton, std::span<const Layer> layers);

  std::vector<Channel> channels_;  // four for each bone, then one for each slot
  std::vector<Shown> shown_;       // the slots' attachments
  std::vector<size_t> track_;      // channels of the track at hand
  bool moving_ = false;
};

}  // namespace engine::skeleton
