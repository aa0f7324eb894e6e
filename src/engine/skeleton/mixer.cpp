#include "engine/skeleton/mixer.hpp"

#include <cmath>
#include <utility>

#include "engine/skeleton/skeleton.hpp"

namespace engine::skeleton {

namespace mixer {

using Kind = Timeline::Kind;
using Values = Timeline::Values;

constexpr size_t boneKinds = 4;  // rotate, translate, scale and shear

Values read(const Pose& pose, Kind kind) {
  switch (kind) {
    case Kind::rotate:
      return {pose.rotation};
    case Kind::translate:
      return {pose.x, pose.y};
    case Kind::scale:
      return {pose.scaleX, pose.scaleY};
    default:
      return {pose.shearX, pose.shearY};
  }
}

void write(Pose& pose, Kind kind, const Values& values) {
  switch (kind) {
    case Kind::rotate:
      pose.rotation = values[0];
      break;
    case Kind::translate:
      pose.x = values[0];
      pose.y = values[1];
      break;
    case Kind::scale:
      pose.scaleX = values[0];
      pose.scaleY = values[1];
      break;
    default:
      pose.shearX = values[0];
      pose.shearY = values[1];
  }
}

Values values(const Color& c) { return {c.r, c.g, c.b, c.a}; }

Color color(const Values& v) {
  return {static_cast<float>(v[0]), static_cast<float>(v[1]), static_cast<float>(v[2]), static_cast<float>(v[3])};
}

/// The property of a bone or a slot that a channel drives.
struct Target {
  Skeleton& skeleton;
  size_t index;

  bool isColor() const { return index >= skeleton.bones().size() * boneKinds; }
  Kind kind() const { return isColor() ? Kind::color : static_cast<Kind>(index % boneKinds); }
  Bone& bone() const { return skeleton.bones()[index / boneKinds]; }
  Slot& slot() const { return skeleton.slots()[index - skeleton.bones().size() * boneKinds]; }

  Values now() const { return isColor() ? values(slot().color) : read(bone().pose, kind()); }
  Values setup() const { return isColor() ? values(slot().data->color) : read(bone().setup, kind()); }
  void set(const Values& v) const {
    if (isColor())
      slot().color = color(v);
    else
      write(bone().pose, kind(), v);
  }
};

/// Returns the value that a key stands for. A scale multiplies the setup pose, a colour replaces it, and the rest add
/// to it.
Values applied(Kind kind, const Values& setup, const Values& key) {
  if (kind == Kind::color) return key;
  if (kind == Kind::scale) return {setup[0] * key[0], setup[1] * key[1]};
  return {setup[0] + key[0], setup[1] + key[1]};
}

Values mixed(Kind kind, const Values& from, const Values& to, double share) {
  if (share >= 1) return to;
  if (kind == Kind::rotate) return {from[0] + std::remainder(to[0] - from[0], 360.) * share};  // the short way round
  Values values;
  for (size_t i = 0; i < values.size(); ++i) values[i] = from[i] + (to[i] - from[i]) * share;
  return values;
}

}  // namespace mixer

size_t Mixer::indexOf(const Timeline& timeline) const {
  if (timeline.kind == Timeline::Kind::color) return channels_.size() - shown_.size() + timeline.target;
  return timeline.target * mixer::boneKinds + static_cast<size_t>(timeline.kind);
}

void Mixer::begin(Skeleton& skeleton) {
  for (Slot& slot : skeleton.slots()) slot.deform.clear();
  shown_.resize(skeleton.slots().size());
  channels_.resize(skeleton.bones().size() * mixer::boneKinds + shown_.size());
}

void Mixer::addTrack(Skeleton& skeleton, std::span<const Layer> layers) {
  if (layers.empty()) return;
  openChannels(skeleton, layers);
  for (const Layer& layer : layers) mixIn(skeleton, layer);
  writeChannels(skeleton);
  showAttachments(skeleton, layers.back());
  orderSlots(skeleton, layers.back());
  deform(skeleton, layers);
}

/// Lists the channels that the track drives, and starts each at what the lower tracks or the setup pose give it.
void Mixer::openChannels(Skeleton& skeleton, std::span<const Layer> layers) {
  for (const Layer& layer : layers)
    for (const Timeline& timeline : layer.animation->keys->timelines) {
      const size_t index = indexOf(timeline);
      Channel& channel = channels_[index];
      if (channel.inTrack) continue;
      const mixer::Target target{skeleton, index};
      channel.inTrack = true;
      channel.below = channel.value = channel.moves ? target.now() : target.setup();
      track_.push_back(index);
    }
}

/// Mixes the track's channels towards one layer. Those that the layer has no timeline for fade towards what lies below.
void Mixer::mixIn(Skeleton& skeleton, const Layer& layer) {
  for (const size_t index : track_) channels_[index].wanted = channels_[index].below;
  for (const Timeline& timeline : layer.animation->keys->timelines) {
    const size_t index = indexOf(timeline);
    channels_[index].wanted =
        mixer::applied(timeline.kind, mixer::Target{skeleton, index}.setup(), timeline.at(layer.time));
  }
  for (const size_t index : track_) {
    Channel& channel = channels_[index];
    channel.value = mixer::mixed(mixer::Target{skeleton, index}.kind(), channel.value, channel.wanted, layer.share);
  }
}

void Mixer::writeChannels(Skeleton& skeleton) {
  for (const size_t index : track_) {
    mixer::Target{skeleton, index}.set(channels_[index].value);
    channels_[index].inTrack = false;
    channels_[index].moves = true;
  }
  track_.clear();
}

void Mixer::showAttachments(Skeleton& skeleton, const Layer& layer) {
  for (const AttachmentTimeline& timeline : layer.animation->keys->attachments) {
    Slot& slot = skeleton.slots()[timeline.slot];
    const std::string& name = timeline.at(layer.time);
    shown_[timeline.slot].moves = true;
    if (name == (slot.attachment ? slot.attachment->name : std::string_view())) continue;
    slot.attachment = skeleton.findAttachment(slot, name);
    slot.deform.clear();
  }
}

void Mixer::orderSlots(Skeleton& skeleton, const Layer& layer) {
  const auto& keys = layer.animation->keys->orders;
  if (keys.empty()) return;
  const auto next = std::ranges::upper_bound(keys, layer.time, {}, &OrderKey::time);
  skeleton.drawOrder = (next == keys.begin() ? next : next - 1)->slots;
  orders_ = true;
}

void Mixer::deform(Skeleton& skeleton, std::span<const Layer> layers) {
  const auto each = [&](auto visit) {
    double left = 1;  // the weight that the layers above leave over
    for (auto layer = layers.rbegin(); layer != layers.rend(); ++layer) {
      for (const DeformTimeline& timeline : layer->animation->keys->deforms)
        if (skeleton.slots()[timeline.slot].attachment == timeline.attachment)
          visit(timeline, layer->time, left * layer->share);
      left *= 1 - layer->share;
    }
  };
  each([&](const DeformTimeline& timeline, double, double share) { shown_[timeline.slot].covered += share; });
  each([&](const DeformTimeline& timeline, double time, double share) {
    std::vector<Point>& moves = skeleton.slots()[timeline.slot].deform;
    moves.resize(timeline.attachment->mesh->pulls.size());
    const double below = 1 - std::exchange(shown_[timeline.slot].covered, 0);
    for (Point& move : moves) move = move * below;
    timeline.addTo(moves, time, share);
  });
}

void Mixer::finish(Skeleton& skeleton) {
  if (ordered_ && !orders_) skeleton.drawOrder.clear();
  moving_ = ordered_ = std::exchange(orders_, false);
  for (size_t i = 0; i < channels_.size(); ++i) {
    Channel& channel = channels_[i];
    if (channel.moved && !channel.moves) {
      const mixer::Target target{skeleton, i};
      target.set(target.setup());
    }
    channel.moved = std::exchange(channel.moves, false);
    moving_ |= channel.moved;
  }
  for (size_t i = 0; i < shown_.size(); ++i) {
    Slot& slot = skeleton.slots()[i];
    if (shown_[i].moved && !shown_[i].moves) slot.attachment = skeleton.findAttachment(slot, slot.data->attachment);
    shown_[i].moved = std::exchange(shown_[i].moves, false);
    moving_ |= shown_[i].moved || !slot.deform.empty();
  }
}

}  // namespace engine::skeleton
