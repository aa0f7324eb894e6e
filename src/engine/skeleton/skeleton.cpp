#include "engine/skeleton/skeleton.hpp"

#include <cmath>
#include <utility>

namespace engine::skeleton {

namespace {

Point directionOf(double degrees) {
  const double angle = toRadians(degrees);
  return {std::cos(angle), std::sin(angle)};
}

template <typename List>
auto* findNamed(List& list, std::string_view name) {
  for (auto& item : list)
    if (item.data->name == name) return &item;
  return static_cast<typename List::value_type*>(nullptr);
}

}  // namespace

Skeleton::Skeleton(std::shared_ptr<const SkeletonData> data)
    : data_(std::move(data)), skin_(data_->findSkin("default")), defaultSkin_(skin_) {
  bones_.resize(data_->bones.size());
  for (size_t i = 0; i < bones_.size(); ++i) {
    const BoneData& definition = *data_->bones[i];
    bones_[i].data = &definition;
    bones_[i].parent = definition.parent < 0 ? nullptr : &bones_[definition.parent];
    bones_[i].setup = definition.setup;
  }
  slots_.resize(data_->slots.size());
  for (size_t i = 0; i < slots_.size(); ++i) {
    slots_[i].data = data_->slots[i].get();
    slots_[i].bone = &bones_[slots_[i].data->bone];
  }
  setToSetupPose();
  updateWorld();
}

Bone* Skeleton::findBone(std::string_view name) { return findNamed(bones_, name); }
Slot* Skeleton::findSlot(std::string_view name) { return findNamed(slots_, name); }

void Skeleton::setSkin(std::string_view name) {
  auto skin = data_->findSkin(name);
  if (!skin) return;
  skin_ = std::move(skin);
  for (Slot& slot : slots_) slot.attachment = findAttachment(slot, slot.data->attachment);
}

std::shared_ptr<const Attachment> Skeleton::findAttachment(const Slot& slot, std::string_view name) const {
  if (!skin_ || name.empty()) return nullptr;
  const int index = static_cast<int>(&slot - slots_.data());
  auto found = skin_->find(index, name);
  return found || !defaultSkin_ ? found : defaultSkin_->find(index, name);
}

void Skeleton::setToSetupPose() {
  for (Bone& bone : bones_) bone.pose = bone.setup;
  for (Slot& slot : slots_) {
    slot.color = slot.data->color;
    slot.deform.clear();
    slot.attachment = findAttachment(slot, slot.data->attachment);
  }
}

void Skeleton::updateWorld() {
  for (Bone& bone : bones_) updateWorld(bone);
}

void Skeleton::updateWorld(Bone& bone) const {
  const Pose& pose = bone.pose;
  const Point right = directionOf(pose.rotation + pose.shearX) * pose.scaleX;
  const Point up = directionOf(pose.rotation + pose.shearY + 90) * pose.scaleY;
  const Bone* parent = bone.parent;
  const Matrix above = parent ? parent->world : Matrix{.a = flipX ? -1. : 1., .d = flipY ? -1. : 1.};
  bone.world = above * Matrix{right.x, right.y, up.x, up.y, pose.x, pose.y};
  bone.totalScaleX = pose.scaleX * (parent ? parent->totalScaleX : 1);
  bone.totalScaleY = pose.scaleY * (parent ? parent->totalScaleY : 1);
}

Color Skeleton::colorOf(const Slot& slot) const {
  const Color &s = slot.color, a = slot.attachment ? slot.attachment->color : Color{};
  return {color.r * s.r * a.r, color.g * s.g * a.g, color.b * s.b * a.b, color.a * s.a * a.a};
}

std::array<Vertex, 4> Skeleton::cornersOf(const Slot& slot) const {
  const Attachment& region = *slot.attachment;
  const Color c = colorOf(slot);
  const Point right = directionOf(region.rotation);
  const auto corner = [&](double u, double v) {
    const double x = (u - 0.5) * region.width * region.scaleX, y = (0.5 - v) * region.height * region.scaleY;
    const Point at =
        slot.bone->world.apply({region.x + right.x * x - right.y * y, region.y + right.y * x + right.x * y});
    return Vertex{at.x, at.y, u, v, c.r, c.g, c.b, c.a};
  };
  return {corner(0, 1), corner(0, 0), corner(1, 0), corner(1, 1)};
}

void Skeleton::verticesOf(const Slot& slot, std::vector<Point>& vertices) const {
  const MeshData& mesh = slot.attachment->mesh.value();
  const bool deformed = slot.deform.size() == mesh.pulls.size();
  vertices.assign(mesh.uvs.size(), {});
  for (size_t i = 0; i < mesh.pulls.size(); ++i) {
    const auto& [vertex, bone, place, weight] = mesh.pulls[i];
    const Matrix& world = bone < 0 ? slot.bone->world : bones_[bone].world;
    vertices[vertex] = vertices[vertex] + world.apply(deformed ? place + slot.deform[i] : place) * weight;
  }
}

}  // namespace engine::skeleton
