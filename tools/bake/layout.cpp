#include "layout.hpp"

#include <nlohmann/json.hpp>

#include <algorithm>
#include <sstream>
#include <stdexcept>

namespace bake {
namespace {

using Json = nlohmann::ordered_json;

constexpr int canvasWidth = 1536, canvasHeight = 2048;

/// One layout text on its way to a document.
class LayoutText {
 public:
  LayoutText(std::string layout, const std::string& text, const Assets& assets)
      : layout(std::move(layout)), assets(assets), text(text) {}

  Json document() {
    return {{"contentWidth", canvasWidth}, {"contentHeight", canvasHeight}, {"layout", elements(false)}};
  }

 private:
  /// The elements up to the closing brace of their group. They are written from the lowest up.
  Json elements(bool inGroup) {
    Json all = Json::array();
    for (std::string row; std::getline(text, row);) {
      std::istringstream in(row.substr(0, row.find("//")));
      std::vector<std::string> words;
      for (std::string word; in >> word;) words.push_back(word);
      if (words.empty()) continue;
      if (words[0] == "}") {
        if (!inGroup) throw std::runtime_error("a brace closes no group");
        inGroup = false;
        break;
      }
      try {
        all.push_back(words.back() == "{" ? group(words) : leaf(words));
      } catch (const std::exception& error) {
        throw std::runtime_error(words[0] + ": " + error.what());
      }
    }
    if (inGroup) throw std::runtime_error("the group has no closing brace");
    for (size_t i = 0; i < all.size(); i++) all[i]["order"] = all.size() - i;
    return all;
  }

  Json group(const std::vector<std::string>& words) {
    std::string settings;
    for (size_t i = 1; i + 1 < words.size(); i++) settings += (i > 1 ? ";" : "") + words[i];
    return {{"name", settings}, {"key", words[0]}, {"isGroup", true}, {"children", elements(true)}};
  }

  Json leaf(const std::vector<std::string>& words) {
    const size_t colon = words[0].find(':');
    std::string key = words[0].substr(0, colon),
                picture = colon == std::string::npos ? key : words[0].substr(colon + 1);
    if (key.empty()) key = picture + "-" + std::to_string(++unnamed);  // scenery, which no code asks for

    std::vector<double> place;
    double width = 0, height = 0, scale = 1;
    std::string settings, from = layout;
    bool shown = true;
    auto set = [&](const std::string& setting) { settings += (settings.empty() ? "" : ";") + setting; };
    for (size_t i = 1; i < words.size(); i++) {
      const std::string& word = words[i];
      const size_t equals = word.find('='), cross = word.find('x');
      if (equals != std::string::npos) {
        const std::string name = word.substr(0, equals), value = word.substr(equals + 1);
        if (name == "placeholder" || name == "rect") shown = false;
        if (name == "ref") {
          const size_t end = value.find(".psd,");
          if (end == std::string::npos) throw std::runtime_error("ref needs a document and a picture");
          from = value.substr(0, end);
          picture = value.substr(end + 5);
        }
        set(word);
      } else if (word[0] == '*') {
        scale = std::stod(word.substr(1));
      } else if (cross != std::string::npos) {
        width = std::stod(word);
        height = std::stod(word.substr(cross + 1));
      } else {
        place.push_back(std::stod(word));
      }
    }
    if (place.size() != 2) throw std::runtime_error("an element needs its x and y");
    if (shown) {
      const std::string file = "psd/" + from + "/images/" + picture;
      const bool jpeg = assets.images().contains(file + ".jpg");
      const Image& image = assets.image(file + (jpeg ? ".jpg" : ".png"));
      if (jpeg) set("ext=jpg");
      if (!width) {
        width = image.width * scale;
        height = image.height * scale;
      }
    }
    if (!width) throw std::runtime_error("an element without a picture needs its size");
    return {{"name", settings}, {"key", key},     {"type", picture}, {"x", place[0]},
            {"y", place[1]},    {"width", width}, {"height", height}};
  }

  std::string layout;
  const Assets& assets;
  std::istringstream text;
  int unnamed = 0;
};

}  // namespace

void writeLayouts(const std::filesystem::path& folder, Assets& assets) {
  for (const auto& entry : std::filesystem::directory_iterator(folder)) {
    if (entry.path().extension() != ".txt") continue;
    const std::string name = entry.path().stem();
    try {
      assets.write("psd/" + name + "/layout.json",
                   LayoutText(name, read(entry.path()), assets).document().dump(1) + "\n");
    } catch (const std::exception& error) {
      throw std::runtime_error("the layout " + name + ": " + error.what());
    }
  }
}

}  // namespace bake
