#include "level.hpp"

#include <nlohmann/json.hpp>

#include <stdexcept>

namespace bake {
namespace {

using Json = nlohmann::ordered_json;

/// The level reader takes one element from each line.
void writeValue(const Json& value, std::string& out) {
  if (value.is_object()) {
    out += value.empty() ? "<dict/>\n" : "<dict>\n";
    for (const auto& [key, entry] : value.items()) {
      out += "<key>" + key + "</key>\n";
      writeValue(entry, out);
    }
    if (!value.empty()) out += "</dict>\n";
  } else if (value.is_array()) {
    out += value.empty() ? "<array/>\n" : "<array>\n";
    for (const Json& entry : value) writeValue(entry, out);
    if (!value.empty()) out += "</array>\n";
  } else if (value.is_boolean()) {
    out += value.get<bool>() ? "<true/>\n" : "<false/>\n";
  } else if (value.is_number_integer()) {
    out += "<integer>" + value.dump() + "</integer>\n";
  } else if (value.is_number()) {
    out += "<real>" + value.dump() + "</real>\n";
  } else {
    out += "<string>" + value.get<std::string>() + "</string>\n";
  }
}

std::string propertyList(const Json& root) {
  std::string out = "<?xml version=\"1.0\" encoding=\"UTF-8\"?>\n<plist version=\"1.0\">\n";
  writeValue(root, out);
  return out + "</plist>\n";
}

std::string pair(const std::string& a, const std::string& b) { return "{" + a + ", " + b + "}"; }

Json sprite(const std::string& name, const std::string& cutout, const std::string& sheet, const std::string& x,
            const std::string& y, bool shelter, int order) {
  return {{"NodeType", "QMSprite"},
          {"UniqueName", name},
          {"TBSceneName", sheet + ".sheet"},
          {"TBSheetName", sheet},
          {"TBSpriteName", cutout},
          {"SheetImage", sheet + ".png"},
          {"PhysicProperties", {{"HandledByTB", false}, {"Type", 3}}},
          {"TextureProperties",
           {{"Position", pair(x, y)},
            {"Scale", "{1, 1}"},
            {"Angle", 0},
            {"Opacity", 1},
            {"IsDrawable", !shelter},
            {"Color", "{{1, 1}, {1, 1}}"},
            {"FlipX", false},
            {"FlipY", false},
            {"ZOrder", order},
            {"Tag", shelter ? 1 : 0}}}};
}

}  // namespace

void writeLevels(const std::vector<Line>& lines, Assets& assets) {
  Json cutouts = Json::object(), nodes = Json::array();
  std::string level, sheet;
  auto finish = [&] {
    if (level.empty()) return;
    const Image& picture = assets.image("levels/scene/sprites/" + sheet + ".png");
    const std::string size = pair(std::to_string(picture.width), std::to_string(picture.height));
    const Json layer{{"NodeType", "QMLayer"}, {"UniqueName", "MAIN_LAYER"}, {"ZOrder", 0}, {"Children", nodes}};
    assets.write("levels/scene/" + level + ".pqms", propertyList({{"Author", "Idra Vossmer"},
                                                                  {"CreatedWith", "Quillmap"},
                                                                  {"ScenePreference",
                                                                   {{"SafeFrame", "{1536, 2048}"},
                                                                    {"GameWorld", "{{0, 0}, {1536, 2048}}"},
                                                                    {"BackgroundColor", "{{1, 1}, {1, 1}}"}}},
                                                                  {"Gravity", "{0, 0}"},
                                                                  {"JOINTS_INFO", Json::array()},
                                                                  {"PARALLAX_INFO", Json::array()},
                                                                  {"NODES_INFO", Json::array({layer})}}));
    const Json info{
        {"SheetName", sheet}, {"SheetImage", sheet + ".png"}, {"NpotSize", size}, {"Sheet_Sprites_Info", cutouts}};
    assets.write("levels/scene/sprites/" + sheet + ".sheet",
                 propertyList({{"SHEETS_INFO", Json::array({info})}, {"TB_ANIMATIONS_LIST", Json::array()}}));
  };

  for (const Line& line : lines) {
    const auto& words = line.words;
    const std::string& kind = words[0];
    if (kind == "cutout") {
      cutouts[words.at(1)]["TextureProperties"] = {
          {"Frame", pair(pair(words.at(2), words.at(3)), pair(words.at(4), words.at(5)))}, {"Name", words[1]}};
    } else if (kind == "level") {
      finish();
      level = words.at(1);
      sheet = words.at(2);
      nodes = Json::array();
    } else if (kind == "scenery" || kind == "shelter") {
      const bool shelter = kind == "shelter";
      const std::string cutout = shelter ? "shelter" : words.at(1);
      if (!cutouts.contains(cutout)) throw std::runtime_error(line.place + ": there is no cutout " + cutout);
      const int order = int(nodes.size());
      nodes.push_back(sprite(cutout + std::to_string(order + 1), cutout, sheet, words.at(shelter ? 1 : 2),
                             words.at(shelter ? 2 : 3), shelter, order));
    }
  }
  finish();
}

}  // namespace bake
