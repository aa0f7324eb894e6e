/*
 * Turns the "frame" and "sequence" lines of a list into JSON files, which go out through Assets.
 * Frames are first gathered by sheet, as the lines of one sheet may lie apart, and each sheet is
 * written once when all lines are read. Sequences need nothing from other lines, so a second pass
 * writes them one by one.
 */
#include "sheets.hpp"

#include <nlohmann/json.hpp>
#include <stdexcept>

namespace bake {
namespace {

void writeSequence(const Line& line, Assets& assets) {
  // Frame numbers begin at word 5, so six words mean at least one frame.
  if (line.words.size() < 6)
    throw std::runtime_error(line.place + ": expected a file, a sheet, time, passes and frames");
  const std::filesystem::path file = line.words[1];
  std::vector<int> frames;
  for (size_t word = 5; word < line.words.size(); ++word) frames.push_back(std::stoi(line.words[word]));
  const nlohmann::ordered_json sequence{{"name", file.stem()},
                                        {"frames", frames},
                                        {"time", std::stoi(line.words[3])},
                                        {"loopCount", std::stoi(line.words[4])}};
  assets.write(file, nlohmann::ordered_json{{"sheet", line.words[2]}, {"sequence", sequence}}.dump(1) + "\n");
}

}  // namespace

void writeSheets(const std::vector<Line>& lines, Assets& assets) {
  std::map<std::string, nlohmann::ordered_json> sheets;
  for (const Line& line : lines) {
    if (line.words[0] != "frame") continue;
    if (line.words.size() != 6 && line.words.size() != 7)
      throw std::runtime_error(line.place + ": expected a file, x, y, width, height and perhaps a name");
    auto number = [&](size_t word) { return std::stoi(line.words[word]); };
    // A sheet's first line makes a null value here, which emplace_back turns into an array.
    auto& frame = sheets[line.words[1]].emplace_back();
    frame = {{"x", number(2)}, {"y", number(3)}, {"width", number(4)}, {"height", number(5)}};
    if (line.words.size() == 7) frame["spriteName"] = line.words[6];
  }
  for (const auto& [path, frames] : sheets) assets.write(path, frames.dump(1) + "\n");
  for (const Line& line : lines)
    if (line.words[0] == "sequence") writeSequence(line, assets);
}

}  // namespace bake
