/*
 * Parses the list files into Line records and later turns a record into a filled-in drawing on
 * request. readLists runs each line of text through readWords, applies the name and set lines
 * itself and returns the rest with their values complete. Reading order matters: a name counts
 * only from its own line on, even across files, while set values end with their file.
 * Line::drawing reads the SVG files, so parsing opens none of them.
 */
#include "list.hpp"

#include <algorithm>
#include <set>
#include <sstream>
#include <stdexcept>

#include "files.hpp"
#include "text.hpp"

namespace bake {
namespace {

namespace fs = std::filesystem;

/// The first words of all lines but those that begin with the file of a picture.
const std::set<std::string> kinds = {"along", "animation", "batch",    "car",     "course",  "curve", "cutout",
                                     "end",   "event",     "follow",   "frame",   "joint",   "layer", "level",
                                     "line",  "motion",    "paper",    "part",    "parts",   "reach", "role",
                                     "run",   "scenery",   "sequence", "shelter", "skeleton"};

/// Returns both sets of values. Where both have a name, `first` wins.
Values merged(Values first, const Values& second) {
  first.insert(second.begin(), second.end());
  return first;
}

/// Returns what stands between the tags of an SVG document's root.
std::string insideOfSvg(const std::string& text) {
  // The search for '>' starts at "<svg" and so skips an XML declaration before the root. The last
  // "</svg>" is taken, which keeps nested svg elements whole.
  const size_t first = text.find('>', text.find("<svg")) + 1;
  return text.substr(first, text.rfind("</svg>") - first);
}

/// Sorts the words of a text into plain ones and values. A value that is one of the `names` is replaced.
void readWords(const std::string& text, const Values& names, Line& line) {
  for (const std::string& word : wordsOf(text)) {
    // Only the first '=' divides, so a=b=c gives a the value b=c.
    const size_t equals = word.find('=');
    if (equals == word.npos) {
      line.words.push_back(word);
      continue;
    }
    const std::string value = word.substr(equals + 1);
    // A value must match a name as a whole, and its replacement is not looked up again.
    const auto named = names.find(value);
    line.values[word.substr(0, equals)] = named == names.end() ? value : named->second;
  }
  if (line.words.empty()) throw std::runtime_error("the line says nothing to make");
}

}  // namespace

double numberOf(const std::string& text) {
  double number = 0;
  std::istringstream in(text);
  // A number must use up the whole text: at "12px" reading stops before the p, the end is not
  // reached and the text is refused.
  if (!(in >> number) || !in.eof()) throw std::runtime_error("\"" + text + "\" is no number");
  return number;
}

const std::string& Line::word(size_t index) const {
  if (index >= words.size()) throw std::runtime_error("a word is missing");
  return words[index];
}

const std::string& Line::value(const std::string& name) const {
  const auto found = values.find(name);
  if (found == values.end()) throw std::runtime_error("the line has no " + name + "=");
  return found->second;
}

Drawing Line::drawing(const std::string& name, const Values& extra) const {
  return Drawing(sketch(name, extra), merged(extra, values));
}

std::string Line::sketch(const std::string& name, const Values& extra) const {
  const Values all = merged(extra, values);
  std::string svg = read(folder / (name + ".svg"));
  // "{+name}" stands for the sheets of the drawing that the value names.
  for (size_t open = svg.find("{+"); open != svg.npos; open = svg.find("{+")) {
    const size_t close = svg.find('}', open);
    const auto other = all.find(svg.substr(open + 2, close - open - 2));
    if (other == all.end()) throw std::runtime_error("no value for " + svg.substr(open, close - open + 1));
    // An empty value removes the mark without reading a file.
    const std::string sheets = other->second.empty() ? "" : insideOfSvg(read(folder / (other->second + ".svg")));
    // The next search starts at the front again, so marks inside the sheets just put in are
    // replaced as well.
    svg.replace(open, close - open + 1, sheets);
  }
  return svg;
}

std::vector<Line> readLists(const fs::path& folder) {
  std::vector<fs::path> files = filesBelow(folder);
  std::erase_if(files, [](const fs::path& file) { return file.extension() != ".list"; });
  // Depth is the number of parts in the path. The sort is stable, so files at one depth keep the
  // order that filesBelow gave them.
  std::ranges::stable_sort(files, {}, [](const fs::path& file) { return std::distance(file.begin(), file.end()); });

  std::vector<Line> lines;
  Values names;
  for (const fs::path& file : files) {
    const std::string prefix = file.lexically_relative(folder).string() + ":";
    Values shared;
    eachLine(read(file), prefix, [&](const std::string& text, int number) {
      Line line{.folder = file.parent_path(), .place = prefix + std::to_string(number)};
      readWords(text, names, line);
      if (line.words[0] == "name") {
        // The word "name" counts too, so complete pairs make an odd number: "name a b" has three
        // words.
        if (line.words.size() % 2 == 0) throw std::runtime_error("a name has no value");
        for (size_t i = 1; i < line.words.size(); i += 2) names[line.words[i]] = line.words[i + 1];
      } else if (line.words[0] == "set") {
        // The new values replace the earlier ones entirely, so a bare "set" clears them.
        shared = line.values;
      } else if (line.words[0].find('.') == std::string::npos && !kinds.contains(line.words[0])) {
        throw std::runtime_error("no line begins with " + line.words[0]);
      } else {
        line.values = merged(line.values, shared);
        lines.push_back(std::move(line));
      }
    });
  }
  return lines;
}

}  // namespace bake
