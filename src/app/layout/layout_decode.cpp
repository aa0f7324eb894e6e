/*
 * Turns the JSON of a layout into a tree of elements. Records are sorted into drawing order, read
 * with defaults for most fields, and then shifted from the canvas's edges to the screen's; groups
 * go through the same steps with their children.
 */
#include "app/layout/layout_decode.hpp"

#include <algorithm>
#include <nlohmann/json.hpp>

#include "lib/app.hpp"

namespace app {

using engine::Json;

namespace {

/// Moves an element so that it is as far from the screen's edges as it was from the canvas's, for those edges that its
/// setting "anchor" names.
void applyAnchors(LayoutElement& element, engine::Size canvas) {
  const auto& screen = lib::app().screen;
  const std::string edges = element.setting.value("anchor").value_or("");
  // Either case of a letter counts, and letters for both axes combine. With "R", a canvas 1000
  // wide and the screen's right edge at 1200, x 900 becomes 1100, still 100 from the edge.
  const auto anchored = [&](const char* letters) { return edges.find_first_of(letters) != edges.npos; };
  if (anchored("Ll")) element.x += screen.l;
  if (anchored("Rr")) element.x += screen.r - canvas.width;
  if (anchored("Tt")) element.y += screen.t;
  if (anchored("Bb")) element.y += screen.b - canvas.height;
}

std::vector<LayoutElement> decodeElements(const Json& list, engine::Size canvas) {
  std::vector<const Json*> records;
  for (const Json& record : list) records.push_back(&record);
  // The highest "order" comes first, which makes it the lowest in drawing. Equal orders, and
  // records without one (taken as 0), keep the document's sequence.
  std::ranges::stable_sort(records, std::greater(), [](const Json* record) { return record->value("order", 0.0); });

  std::vector<LayoutElement> elements;
  for (const Json* record : records) {
    LayoutElement& element = elements.emplace_back();
    const std::string name = record->value("name", "");
    element.key = record->value("key", name);
    element.type = record->value("type", "");
    element.setting = lib::Settings(name);
    element.x = record->value("x", 0.0);
    element.y = record->value("y", 0.0);
    element.width = record->value("width", 0.0);
    element.height = record->value("height", 0.0);
    // A scale counts only when both halves are there; otherwise both stay 1.
    if (record->contains("xScale") && record->contains("yScale")) {
      element.xScale = record->at("xScale");
      element.yScale = record->at("yScale");
    }
    element.isGroup = record->value("isGroup", false);
    // A group is not shifted itself. Its children are anchored one by one against the same canvas.
    // A group without "children" throws.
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
