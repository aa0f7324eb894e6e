#pragma once
// What a skeleton document holds.

#include <cstdint>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/geometry.hpp"
#include "engine/skeleton/animation.hpp"

namespace engine::skeleton {

/// How a bone stands on its parent: y points up, angles are degrees counter-clockwise.
struct Pose {
  double x = 0, y = 0, rotation = 0, scaleX = 1, scaleY = 1, shearX = 0, shearY = 0;

  bool operator==(const Pose&) const = default;
};

/// The change from one pose to another, and a pose moved by such a change. Scales are differences too.
Pose operator-(const Pose& to, const Pose& from);
Pose& operator+=(Pose& pose, const Pose& change);

struct BoneData {
  std::string name;
  int parent = -1;  // place in SkeletonData::bones, before the bone itself; the root has none
  Pose setup;
};

struct SlotData {
  std::string name;
  int bone = 0;
  std::string attachment;  // shown in the setup pose; may be empty
  Color color;
  std::string blend = "normal";  // or "add", "multiply", "screen"
};

/// Triangles over a picture. Each vertex stands at the weighted sum of its pulls.
struct MeshData {
  struct Pull {
    int vertex = 0;
    int bone = -1;  // place in SkeletonData::bones; without one the slot's
    Point place;    // on that bone
    double weight = 1;
  };

  std::vector<Point> uvs;  // of each vertex, from 0 to 1 over the whole picture
  std::vector<std::uint32_t> triangles;
  std::vector<Pull> pulls;
};

/// A picture on a bone: its middle at x, y, turned and scaled there. Or one that bends with its mesh.
struct Attachment {
  std::string name, path;
  double x = 0, y = 0, rotation = 0, scaleX = 1, scaleY = 1, width = 0, height = 0;
  Color color;
  std::optional<MeshData> mesh;
  std::shared_ptr<void> picture;  // the application's own, from ReadOptions::picture
};

struct Skin {
  std::string name;
  std::map<int, std::vector<std::shared_ptr<const Attachment>>> slots;  // by place in SkeletonData::slots

  std::shared_ptr<const Attachment> find(int slot, std::string_view attachment) const;
};

/// What a skeleton document holds. Many skeletons share one; nobody changes it. A copy has lists of its own over the
/// same definitions, so that adding to the copy leaves the original as it is.
struct SkeletonData {
  std::string config;                                  // the application's settings for the whole skeleton
  std::vector<std::shared_ptr<const BoneData>> bones;  // parents first
  std::vector<std::shared_ptr<const SlotData>> slots;  // in drawing order
  std::vector<std::shared_ptr<const Skin>> skins;
  std::vector<std::shared_ptr<const Animation>> animations;

  /// Place in the list, or -1.
  int boneIndex(std::string_view name) const;
  int slotIndex(std::string_view name) const;
  /// The first of that name, or null.
  std::shared_ptr<const Skin> findSkin(std::string_view name) const;
  std::shared_ptr<const Animation> findAnimation(std::string_view name) const;
};

}  // namespace engine::skeleton
