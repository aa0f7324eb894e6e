#include "layout.hpp"

#include <nlohmann/json.hpp>
#include <sstream>
#include <stdexcept>

#include "text.hpp"

namespace bake {
namespace {

using Json = nlohmann::ordered_json;

constexpr int canvasWidth = 1536, canvasHeight = 2048;

/// Appends a setting to a list that is separated by semicolons.
void addSetting(std::string& settings, const std::string& setting) {
  settings += (settings.empty() ? "" : ";") + setting;
}

/// An element that is no group, as its line describes it.
struct Leaf {
  std::string key, picture;
  std::string layout;  // the layout in whose folder the picture lies
  std::string settings = {};
  std::vector<double> place = {};
  double width = 0, height = 0, scale = 1;
  bool hasPicture = true;

  /// Reads a setting, "*SCALE", "WIDTHxHEIGHT" or a coordinate.
  void read(const std::string& word) {
    const size_t cross = word.find('x');
    if (word.find('=') != word.npos) {
      readSetting(word);
    } else if (word[0] == '*') {
      scale = std::stod(word.substr(1));
    } else if (cross != word.npos) {
      width = std::stod(word);
      height = std::stod(word.substr(cross + 1));
    } else {
      place.push_back(std::stod(word));
    }
  }

  void readSetting(const std::string& word) {
    addSetting(settings, word);
    if (word.starts_with("placeholder=") || word.starts_with("rect=")) hasPicture = false;
    if (!word.starts_with("ref=")) return;
    const std::string value = word.substr(word.find('=') + 1), separator = ".psd,";
    const size_t end = value.find(separator);
    if (end == value.npos) throw std::runtime_error("ref needs a document and a picture");
    layout = value.substr(0, end);
    picture = value.substr(end + separator.size());
  }

  /// Notes the picture's format, and takes its size unless the line gives one. Throws when there is no such picture.
  void findPicture(const Assets& assets) {
    const std::string file = "psd/" + layout + "/images/" + picture;
    const bool jpeg = assets.images().contains(file + ".jpg");
    const Image& image = assets.image(file + (jpeg ? ".jpg" : ".png"));
    if (jpeg) addSetting(settings, "ext=jpg");
    if (width) return;
    width = image.width * scale;
    height = image.height * scale;
  }
};

/// Turns one layout text into its document.
class LayoutReader {
 public:
  LayoutReader(std::string layout, const std::string& text, const Assets& assets)
      : layout_(std::move(layout)), assets_(assets), text_(text) {}

  Json document() {
    const Json layout = elements();
    if (text_) throw std::runtime_error("a brace closes no group");
    return {{"contentWidth", canvasWidth}, {"contentHeight", canvasHeight}, {"layout", layout}};
  }

 private:
  /// Reads elements, the lowest first, up to a closing brace or the end of the text.
  Json elements() {
    Json all = Json::array();
    for (std::string row; std::getline(text_, row);) {
      const auto words = wordsOf(row.substr(0, row.find("//")));
      if (words.empty()) continue;
      if (words[0] == "}") break;
      blame(words[0], [&] { all.push_back(words.back() == "{" ? group(words) : leaf(words)); });
    }
    for (size_t i = 0; i < all.size(); i++) all[i]["order"] = all.size() - i;
    return all;
  }

  Json group(const std::vector<std::string>& words) {
    std::string settings;
    for (size_t i = 1; i + 1 < words.size(); i++) addSetting(settings, words[i]);
    const Json children = elements();
    if (!text_) throw std::runtime_error("the group has no closing brace");
    return {{"name", settings}, {"key", words[0]}, {"isGroup", true}, {"children", children}};
  }

  /// The first word is "KEY", "KEY:PICTURE", or ":PICTURE" for scenery that no code asks for.
  Json leaf(const std::vector<std::string>& words) {
    const size_t colon = words[0].find(':');
    const std::string key = words[0].substr(0, colon);
    Leaf element{key, colon == std::string::npos ? key : words[0].substr(colon + 1), layout_};
    if (key.empty()) element.key = element.picture + "-" + std::to_string(++unnamed_);
    for (size_t i = 1; i < words.size(); i++) element.read(words[i]);
    if (element.place.size() != 2) throw std::runtime_error("an element needs its x and y");
    if (element.hasPicture) element.findPicture(assets_);
    if (!element.width) throw std::runtime_error("an element without a picture needs its size");
    return {{"name", element.settings}, {"key", element.key},     {"type", element.picture}, {"x", element.place[0]},
            {"y", element.place[1]},    {"width", element.width}, {"height", element.height}};
  }

  const std::string layout_;
  const Assets& assets_;
  std::istringstream text_;
  int unnamed_ = 0;
};

}  // namespace

void writeLayouts(const std::filesystem::path& folder, Assets& assets) {
  for (const auto& entry : std::filesystem::directory_iterator(folder)) {
    if (entry.path().extension() != ".txt") continue;
    const std::string name = entry.path().stem();
    blame("the layout " + name, [&] {
      const Json document = LayoutReader(name, read(entry.path()), assets).document();
      assets.write("psd/" + name + "/layout.json", document.dump(1) + "\n");
    });
  }
}

}  // namespace bake
