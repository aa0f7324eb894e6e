#include "sheets.hpp"

#include <nlohmann/json.hpp>
#include <stdexcept>

namespace bake {

void writeSheets(const std::vector<Line>& lines, Assets& assets) {
  std::map<std::string, nlohmann::ordered_json> sheets;
  for (const Line& line : lines) {
    if (line.words[0] != "frame") continue;
    if (line.words.size() != 6) throw std::runtime_error(line.place + ": expected a file, x, y, width and height");
    auto number = [&](size_t word) { return std::stoi(line.words[word]); };
    sheets[line.words[1]].push_back({{"x", number(2)}, {"y", number(3)}, {"width", number(4)}, {"height", number(5)}});
  }
  for (const auto& [path, frames] : sheets) assets.write(path, frames.dump(1) + "\n");
}

}  // namespace bake
