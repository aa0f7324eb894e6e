#include "app/character/face_loader.hpp"

#include <algorithm>
#include <nlohmann/json.hpp>

#include "app/character/combination_object.hpp"
#include "app/character/draw_config.hpp"
#include "app/character/member_container.hpp"
#include "lib/files/data.hpp"
#include "lib/text/settings.hpp"

namespace app {
namespace face_loader {

using engine::Json;

/// Returns the value at a path such as "/layout/0/parts", or null.
Json at(const Json& document, const std::string& path) {
  const Json::json_pointer pointer(path);
  return document.contains(pointer) ? document.at(pointer) : Json();
}

/// Returns the face's full name, such as "face/5", or null.
Json nameOf(const Json& document) {
  const Json scene = at(document, "/scene");
  if (!scene.is_string()) return at(document, "/layout/0/jsonFilename");
  std::string name = scene;
  if (const size_t split = name.find('_'); split != name.npos) name[split] = '/';
  return name;
}

Json elementOf(const std::string& type, const Json& member) {
  const double scale = type == "eye" || type == "mouth" ? 1 : DrawConfig::psdScale;
  return {{"spineType", type == "eye" ? "eye" : "headComponent"},
          {"spine", at(member, "/jsonFilename")},
          {"transform",
           {{"x", at(member, "/transform/position/0")},
            {"y", at(member, "/transform/position/1")},
            {"xScale", scale},
            {"yScale", scale},
            {"rotation", 0}}}};
}

/// Returns the same face as a character's document. Members that are placed on the screen stand beside the face.
Json asCharacter(const Json& document) {
  Json face = {{"spineType", "head"},
               {"spine", nameOf(document)},
               {"custom", {{"main", {{"paint", "paint"}}}}},
               {"transform", {{"x", 0}, {"y", 0}, {"xScale", 1}, {"yScale", 1}, {"rotation", 0}}},
               {"children", Json::array()}};
  Json beside = Json::array();
  const Json parts = at(document, "/layout/0/parts/main");
  for (const auto& [type, members] : parts.items())
    for (const Json& member : members)
      (at(member, "/transform/localSpace") == true ? face["children"] : beside).push_back(elementOf(type, member));
  beside.insert(beside.begin(), std::move(face));
  return {{"info", std::move(beside)}};
}

std::optional<engine::Point> pointOf(const Json& record) {
  const Json x = at(record, "/x"), y = at(record, "/y");
  if (!x.is_number() || !y.is_number()) return std::nullopt;
  return engine::Point{x, y};
}

}  // namespace face_loader

PartRef FaceLoader::load(const std::string& file, engine::Directory directory, const PartOptions& options,
                         engine::Point place) {
  const CharacterSource source{file.substr(0, file.rfind('/') + 1), directory};
  const auto json = CharacterDocument::loadJson(file, directory);
  const auto document = json ? CharacterDocument::read(face_loader::asCharacter(*json), source) : std::nullopt;
  if (!document) return nullptr;
  const std::vector<PartRef> parts = CombinationObject(*document, options).parts();
  if (parts.empty() || !parts[0]->isFace()) return nullptr;
  const PartRef& face = parts[0];
  const engine::Point way = place - face->originMain()->contentBounds().centre();
  face->translate(way.x, way.y);
  for (size_t i = 1; i < parts.size(); ++i) face->members()->addMember(parts[i]);
  return face;
}

std::optional<FaceLayout> FaceLayout::load(const std::string& file, engine::Directory directory) {
  const auto document = CharacterDocument::loadJson(file, directory);
  if (!document) return std::nullopt;
  FaceLayout face;
  for (const engine::Json& record : face_loader::at(*document, "/layout")) {
    const engine::Json type = face_loader::at(record, "/type"), name = face_loader::at(record, "/name");
    const auto position = face_loader::pointOf(record);
    if (!type.is_string() || !name.is_string() || !position) return std::nullopt;
    face.layout.push_back({type, name, *position, lib::Settings(name.get<std::string>()).value("visible") == "0"});
  }
  const auto main = std::ranges::find(face.layout, "main", &Element::type);
  if (main == face.layout.end()) return face;
  int counted = 0;
  for (Element& element : face.layout) {
    if (!element.isHide) continue;
    element.localPos = element.position - main->position;
    if (element.type == "mouth") continue;
    face.center = face.center + element.localPos;
    ++counted;
  }
  if (counted > 0) face.center = face.center * (1.0 / counted);
  return face;
}

}  // namespace app
