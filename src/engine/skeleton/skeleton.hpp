#pragma once
// Jointed figures that move by animations: numbers only, the drawing is the application's.
//
//   const auto read = parseSkeleton(text);            // once; many skeletons share the data
//   if (!read) return log(read.error);
//   Skeleton skeleton(read.data);
//   AnimationState state(read.data);
//   state.mixAll(0.15);                              // seconds from one animation into the next
//   state.set(0, "greeting", false).onComplete = [&](TrackEntry&) { state.set(0, "idle", true); };
//
//   state.update(seconds);                           // in each frame
//   state.apply(skeleton);
//   skeleton.findBone("head")->pose.rotation += 5;   // whatever else moves bones
//   skeleton.updateWorld();
//   for (Slot& slot : skeleton.slots()) draw(skeleton.cornersOf(slot));

#include <array>
#include <memory>
#include <span>
#include <string_view>
#include <vector>

#include "engine/core/geometry.hpp"
#include "engine/skeleton/animation_state.hpp"
#include "engine/skeleton/reader.hpp"
#include "engine/skeleton/skeleton_data.hpp"

namespace engine::skeleton {

/// Setup pose and pose may be changed at any time, for this skeleton alone. The rest follows at the next updateWorld().
struct Bone {
  const BoneData* data = nullptr;
  Bone* parent = nullptr;
  Pose setup, pose;
  Matrix world;                                                // from the bone to the skeleton's picture
  double totalRotation = 0, totalScaleX = 1, totalScaleY = 1;  // of the bone and all above it, without flips
};

struct Slot {
  const SlotData* data = nullptr;
  Bone* bone = nullptr;
  std::shared_ptr<const Attachment> attachment;  // a copy put here counts as another attachment
  Color color;
  std::vector<Point> deform;  // how far animations move each pull of its mesh; empty: not at all
};

struct Vertex {
  double x, y, u, v;  // u and v run from 0 to 1 over the whole picture
  float r, g, b, a;   // not premultiplied
};

class Skeleton {
 public:
  explicit Skeleton(std::shared_ptr<const SkeletonData> data);
  Skeleton(Skeleton&&) = default;
  Skeleton& operator=(Skeleton&&) = default;

  const std::shared_ptr<const SkeletonData>& data() const { return data_; }
  std::span<Bone> bones() { return bones_; }
  std::span<Slot> slots() { return slots_; }  // in drawing order
  std::span<const Bone> bones() const { return bones_; }
  std::span<const Slot> slots() const { return slots_; }

  Bone* root() { return bones_.empty() ? nullptr : &bones_.front(); }
  Bone* findBone(std::string_view name);
  Slot* findSlot(std::string_view name);

  /// Shows the setup attachments of another skin; what it lacks comes from the skin "default". An unknown name changes
  /// nothing.
  void setSkin(std::string_view name);
  std::shared_ptr<const Attachment> findAttachment(const Slot& slot, std::string_view name) const;

  /// Puts bones and slots back into their setup pose.
  void setToSetupPose();

  /// Computes where the bones are, for all of them or, with its parents as they are, for one.
  void updateWorld();
  void updateWorld(Bone& bone) const;

  /// Colour of the skeleton, the slot and its attachment together.
  Color colorOf(const Slot& slot) const;
  /// Lower left, upper left, upper right and lower right corner of the slot's attachment, which must not be null.
  std::array<Vertex, 4> cornersOf(const Slot& slot) const;
  /// Where the vertices of the slot's attachment are, which must be a mesh.
  void verticesOf(const Slot& slot, std::vector<Point>& vertices) const;

  Color color;
  bool flipX = false, flipY = true;  // pictures have y pointing down

 private:
  std::shared_ptr<const SkeletonData> data_;
  std::shared_ptr<const Skin> skin_, defaultSkin_;
  std::vector<Bone> bones_;
  std::vector<Slot> slots_;
};

}  // namespace engine::skeleton
