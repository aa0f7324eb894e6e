#include "app/character/anime_combine.hpp"

#include "lib/files/data.hpp"

namespace app {
namespace anime_combine {

using engine::Json, engine::skeleton::Frame;

/// Appends the frame's key of every timeline in `source` to the same timeline of `result`.
void pickKeys(const Json& source, const Frame& frame, Json& result) {
  for (const auto& [name, part] : source.items()) {
    if (part.is_object()) {
      pickKeys(part, frame, result[name]);
    } else if (part.is_array() && frame.key < part.size()) {
      Json key = part[frame.key];
      key["time"] = frame.time;
      key.erase("curve");
      result[name].push_back(std::move(key));
    }
  }
}

}  // namespace anime_combine

bool AnimeCombine::generate(const std::string& name, const std::vector<Frame>& frames) {
  engine::Json result = engine::Json::object();
  bool found = false;
  for (const Frame& frame : frames) {
    const auto source = data["animations"].find(frame.source);
    if (source == data["animations"].end()) continue;
    found = true;
    engine::Json moved = *source;
    addTranslate(moved, frame);
    anime_combine::pickKeys(moved, frame, result);
  }
  data["animations"][name] = std::move(result);
  return found;
}

void AnimeCombine::addTranslate(engine::Json& animation, const Frame& frame) const {
  if (!animation.contains("bones")) return;
  engine::Json& keys = animation["bones"][data["bones"][0]["name"]]["translate"];
  while (keys.size() <= frame.key) keys.push_back({{"time", 0}});
  engine::Json& key = keys[frame.key];
  key["x"] = key.value("x", 0.) + frame.translate.x;
  key["y"] = key.value("y", 0.) + frame.translate.y;
}

bool AnimeCombine::saveToFile() const { return lib::Data::save("skeleton_combine.json", data); }

}  // namespace app
