#pragma once
// A layout document as data: the elements of a screen with their places, and the settings written into their names.
// art/README.md tells how one is written.

#include <map>
#include <optional>
#include <string>
#include <vector>

#include "engine/core/geometry.hpp"
#include "engine/json/json.hpp"

namespace app {

/// From a text like "button=1;anchor=R,T".
class LayoutSettings {
 public:
  explicit LayoutSettings(const std::string& text = {});
  bool has(const std::string& key) const { return values_.contains(key); }
  bool isOn(const std::string& key) const { return text(key) == "1"; }
  std::string text(const std::string& key, const std::string& otherwise = {}) const;
  double number(const std::string& key, double otherwise = 0) const;

 private:
  std::map<std::string, std::string> values_;
};

struct LayoutElement {
  std::string key;   // the name that it is found by
  std::string type;  // its picture
  LayoutSettings setting;
  double x = 0, y = 0;  // of its middle, with the anchors applied
  double width = 0, height = 0, xScale = 1, yScale = 1;
  bool isGroup = false;
  std::vector<LayoutElement> children;  // the lowest first
};

struct LayoutDocument {
  std::vector<LayoutElement> layout;  // the lowest first
};

/// For the screen of this run.
LayoutDocument decodeLayout(const engine::Json&);

}  // namespace app
