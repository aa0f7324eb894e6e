#include "engine/skeleton/frames.hpp"

#include <algorithm>
#include <cmath>
#include <cstdlib>
#include <nlohmann/json.hpp>

namespace engine::skeleton {
namespace frames {

double number(const Json& record, const char* key) {
  const auto found = record.find(key);
  return found != record.end() && found->is_number() ? found->get<double>() : 0;
}

/// Appends a copy of a key to the timeline that has the same target as its own, and returns the copy.
template <class Line, class SameTarget>
auto* copyKey(std::vector<Line>& lines, const Line& source, const Frame& frame, SameTarget same) {
  if (frame.key >= source.keys.size()) return static_cast<decltype(lines[0].keys.data())>(nullptr);
  auto line = std::ranges::find_if(lines, [&](const Line& each) { return same(each, source); });
  if (line == lines.end()) {
    line = lines.insert(lines.end(), source);
    line->keys.clear();
  }
  auto& key = line->keys.emplace_back(source.keys[frame.key]);
  key.time = frame.time;
  return &key;
}

Point pull(Point place, const FrameOptions::Bound& bound, bool flipX) {
  const Point way = place + bound.offset;
  const double distance = std::hypot(way.x, way.y);
  if (bound.radius >= distance) return flipX ? Point{-way.x - bound.offset.x, place.y} : place;
  const Point edge = way * (bound.radius / distance);
  return Point{flipX ? -edge.x : edge.x, edge.y} - bound.offset;
}

void adjust(Timeline::Key& key, int bone, const Frame& frame, const FrameOptions& options) {
  Point place{key.values[0], key.values[1]};
  if (bone == 0) {
    place = place + frame.translate;
    place = {options.flipX ? -place.x : place.x, options.flipY ? -place.y : place.y};
  }
  if (options.bound && options.bound->bone == bone && place != Point{})
    place = pull(place, *options.bound, options.flipX);
  key.values[0] = place.x;
  key.values[1] = place.y;
}

}  // namespace frames

std::vector<Frame> readFrames(const Json& document) {
  std::vector<Frame> list;
  for (const Json& record : document.value("frames", Json::array())) {
    const std::string meta = record.value("meta", "");
    const size_t dash = std::min(meta.find('-'), meta.size()), digits = meta.find_first_not_of('-', dash);
    const int key = digits == meta.npos ? 1 : std::atoi(meta.c_str() + digits);
    const Json move = record.value("translate", Json::object());
    list.push_back({.time = frames::number(record, "time") * 0.0333,
                    .source = meta.substr(0, dash),
                    .key = static_cast<size_t>(std::max(key, 1) - 1),
                    .translate = {frames::number(move, "x"), frames::number(move, "y")}});
  }
  return list;
}

std::shared_ptr<const Animation> generateAnimation(const SkeletonData& data, std::string name, std::vector<Frame> list,
                                                   const FrameOptions& options) {
  std::ranges::stable_sort(list, {}, &Frame::time);
  auto keys = std::make_shared<Animation::Keys>();
  auto made = std::make_shared<Animation>();
  const auto sameSlot = [](const auto& a, const auto& b) { return a.slot == b.slot; };
  for (const Frame& frame : list) {
    const auto source = data.findAnimation(frame.source);
    if (!source) continue;
    const auto count = [&](auto* key) {
      if (key) made->duration = frame.time;
      return key;
    };
    for (const Timeline& line : source->keys->timelines) {
      const auto same = [](auto& a, auto& b) { return a.kind == b.kind && a.target == b.target; };
      auto* key = count(frames::copyKey(keys->timelines, line, frame, same));
      if (!key) continue;
      key->curve = {};
      if (line.kind == Timeline::Kind::translate) frames::adjust(*key, line.target, frame, options);
    }
    for (const auto& line : source->keys->attachments) count(frames::copyKey(keys->attachments, line, frame, sameSlot));
    for (const auto& line : source->keys->deforms) {
      const auto same = [](auto& a, auto& b) { return a.slot == b.slot && a.attachment == b.attachment; };
      if (auto* key = count(frames::copyKey(keys->deforms, line, frame, same))) key->curve = {};
    }
    if (frame.key < source->keys->orders.size())
      count(&keys->orders.emplace_back(OrderKey{frame.time, source->keys->orders[frame.key].slots}));
    if (frame.key < source->events.size()) {
      made->events.push_back(source->events[frame.key]);
      made->events.back().time = made->duration = frame.time;
    }
  }
  made->name = std::move(name);
  made->keys = std::move(keys);
  return made;
}

}  // namespace engine::skeleton
