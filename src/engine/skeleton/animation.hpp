#pragma once
// Animations as lists of keys.

#include <array>
#include <memory>
#include <span>
#include <string>
#include <vector>

#include "engine/core/geometry.hpp"

namespace engine::skeleton {

struct Attachment;

/// How a value travels from one key to the next. The ends of the Bezier curve are (0, 0) and (1, 1).
struct Curve {
  enum class Kind { linear, stepped, bezier };

  Kind kind = Kind::linear;
  double x1 = 0, y1 = 0, x2 = 1, y2 = 1;

  double operator()(double part) const;
};

/// One changing value of a bone or a slot. Before its first key and after its last one the value stays.
struct Timeline {
  enum class Kind { rotate, translate, scale, shear, color };
  using Values = std::array<double, 4>;  // angle; x, y; or r, g, b, a

  struct Key {
    double time = 0;
    Values values{};
    Curve curve;
  };

  Kind kind = Kind::rotate;
  int target = 0;  // place of the bone, or of the slot for colours
  std::vector<Key> keys;

  Values at(double time) const;
};

/// Which attachment a slot shows; an empty name shows none.
struct AttachmentTimeline {
  struct Key {
    double time = 0;
    std::string name;
  };

  int slot = 0;
  std::vector<Key> keys;

  const std::string& at(double time) const;
};

/// How far the pulls of a mesh are moved on their bones, while a slot shows it.
struct DeformTimeline {
  struct Key {
    double time = 0;
    std::vector<Point> moves;  // one for each pull
    Curve curve;
  };

  int slot = 0;
  std::shared_ptr<const Attachment> attachment;
  std::vector<Key> keys;

  void addTo(std::span<Point> moves, double time, double share) const;
};

struct Event {
  std::string name;
  double time = 0;  // seconds from the animation's start
  int integer = 0;
  double number = 0;
  std::string text;
};

/// Copies are cheap, as they share the keys. So whoever needs other events plays a copy with its own list.
struct Animation {
  struct Keys {
    std::vector<Timeline> timelines;
    std::vector<AttachmentTimeline> attachments;
    std::vector<DeformTimeline> deforms;
  };

  std::string name;
  double duration = 0;    // seconds
  bool reversed = false;  // at a time t it shows what stands at duration - t
  std::shared_ptr<const Keys> keys = std::make_shared<const Keys>();
  std::vector<Event> events;  // by time
};

/// The same animation played backwards, named "<name>_reverse".
std::shared_ptr<const Animation> reversed(const Animation& animation);

}  // namespace engine::skeleton
