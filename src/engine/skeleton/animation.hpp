#pragma once
// Skeleton animations as timelines of key frames. Times are in seconds. Every timeline has at least one key, and its
// keys are sorted by time.

#include <array>
#include <memory>
#include <span>
#include <string>
#include <vector>

#include "engine/core/geometry.hpp"

namespace engine::skeleton {

struct Attachment;

/// How a value is interpolated from one key to the next. A Bezier curve runs from (0, 0) to (1, 1), with the control
/// points (x1, y1) and (x2, y2).
struct Curve {
  enum class Kind { linear, stepped, bezier };

  Kind kind = Kind::linear;
  double x1 = 0, y1 = 0, x2 = 1, y2 = 1;

  /// Maps the elapsed fraction of the time between two keys to the fraction of the change in value.
  double operator()(double part) const;
};

/// Animates one property. Before the first key and after the last, the value is held.
struct Timeline {
  /// The first four are of a bone, then comes the colour of a slot, and the last four are of a constraint.
  enum class Kind { rotate, translate, scale, shear, color, mix, bend, position, spacing };
  static constexpr size_t kinds = 9;
  using Values = std::array<double, 4>;  // the numbers of one key, such as x and y; the rest is 0

  struct Key {
    double time = 0;
    Values values{};
    Curve curve;
  };

  Kind kind = Kind::rotate;
  int target = 0;  // the index of the bone, slot or constraint
  std::vector<Key> keys;

  Values at(double time) const;
};

/// Switches the attachment that a slot shows. An empty name shows none.
struct AttachmentTimeline {
  struct Key {
    double time = 0;
    std::string name;
  };

  int slot = 0;
  std::vector<Key> keys;

  const std::string& at(double time) const;
};

/// Deforms a mesh while a slot shows it, by moving each `MeshData::Pull` in the coordinates of its bone.
struct DeformTimeline {
  struct Key {
    double time = 0;
    std::vector<Point> moves;  // one for each pull
    Curve curve;
  };

  int slot = 0;
  std::shared_ptr<const Attachment> attachment;
  std::vector<Key> keys;

  /// Adds the offsets at the given time to `moves`, weighted by `share`.
  void addTo(std::span<Point> moves, double time, double share) const;
};

/// The order in which the slots are drawn from a time on, until the next key.
struct OrderKey {
  double time = 0;
  std::vector<int> slots;  // all of them, the lowest first
};

/// A named moment of an animation, with values for the app. It is passed to `TrackEntry::onEvent`.
struct Event {
  std::string name;
  double time = 0;  // seconds from the animation's start
  int integer = 0;
  double number = 0;
  std::string text;
};

/// Copies are cheap, because they share the keys. To play an animation with other events, copy it and change the list.
struct Animation {
  struct Keys {
    std::vector<Timeline> timelines;
    std::vector<AttachmentTimeline> attachments;
    std::vector<DeformTimeline> deforms;
    std::vector<OrderKey> orders;
  };

  std::string name;
  double duration = 0;    // seconds
  bool reversed = false;  // if set, it shows at the time t what the keys give for duration - t
  std::shared_ptr<const Keys> keys = std::make_shared<const Keys>();
  std::vector<Event> events;  // sorted by time
};

/// Returns a copy that plays backwards, named "<name>_reverse".
std::shared_ptr<const Animation> reversed(const Animation& animation);

}  // namespace engine::skeleton
