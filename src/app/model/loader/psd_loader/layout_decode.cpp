#include "app/model/loader/psd_loader/layout_decode.hpp"

#include <charconv>
#include <nlohmann/json.hpp>
#include <sstream>

#include "lib/app.hpp"

namespace app {

using engine::Json;

LayoutSettings::LayoutSettings(const std::string& text) {
  std::istringstream pieces(text);
  for (std::string piece; std::getline(pieces, piece, ';');) {
    std::istringstream words(piece);
    std::string key, value;
    while (std::getline(words, value, '=') && (key.empty() || value.empty())) key = std::exchange(value, {});
    if (!key.empty() && !value.empty()) values_[key] = value;
  }
  values_["data"] = text;
}

std::string LayoutSettings::text(const std::string& key, const std::string& otherwise) const {
  const auto found = values_.find(key);
  return found == values_.end() ? otherwise : found->second;
}

double LayoutSettings::number(const std::string& key, double otherwise) const {
  const std::string value = text(key);
  std::from_chars(value.data(), value.data() + value.size(), otherwise);
  return otherwise;
}

namespace {

/// An element keeps its distance from these edges of the canvas as its distance from the screen's.
void applyAnchors(LayoutElement& element, engine::Size canvas) {
  const auto& screen = lib::app().screen;
  const std::string edges = element.setting.text("anchor");
  const auto anchored = [&](const char* letters) { return edges.find_first_of(letters) != edges.npos; };
  if (anchored("Ll")) element.x += screen.l;
  if (anchored("Rr")) element.x += screen.r - canvas.width;
  if (anchored("Tt")) element.y += screen.t;
  if (anchored("Bb")) element.y += screen.b - canvas.height;
}

std::vector<LayoutElement> decodeElements(const Json& list, engine::Size canvas) {
  std::vector<const Json*> records;
  for (const Json& record : list) records.push_back(&record);
  std::ranges::stable_sort(records, std::greater(), [](const Json* record) { return record->value("order", 0.0); });

  std::vector<LayoutElement> elements;
  for (const Json* record : records) {
    LayoutElement& element = elements.emplace_back();
    const std::string name = record->value("name", "");
    element.key = record->value("key", name);
    element.type = record->value("type", "");
    element.setting = LayoutSettings(name);
    element.x = record->value("x", 0.0), element.y = record->value("y", 0.0);
    element.width = record->value("width", 0.0), element.height = record->value("height", 0.0);
    if (record->contains("xScale") && record->contains("yScale"))
      element.xScale = record->at("xScale"), element.yScale = record->at("yScale");
    element.isGroup = record->value("isGroup", false);
    if (element.isGroup)
      element.children = decodeElements(record->at("children"), canvas);
    else
      applyAnchors(element, canvas);
  }
  return elements;
}

}  // namespace

LayoutDocument decodeLayout(const Json& document) {
  return {decodeElements(document.at("layout"), {document.at("contentWidth"), document.at("contentHeight")})};
}

}  // namespace app
