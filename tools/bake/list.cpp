#include "list.hpp"

#include "files.hpp"

#include <algorithm>
#include <sstream>
#include <stdexcept>

namespace bake {

namespace fs = std::filesystem;

Drawing Line::drawing(const std::string& name, const Values& extra) const {
  Values all = extra;
  all.insert(values.begin(), values.end());
  return Drawing(sketch(name, extra), all);
}

std::string Line::sketch(const std::string& name, const Values& extra) const {
  Values all = extra;
  all.insert(values.begin(), values.end());
  std::string svg = read(folder / (name + ".svg"));
  for (size_t open; (open = svg.find("{+")) != std::string::npos;) {  // the sheets of another drawing
    const size_t close = svg.find('}', open);
    const auto other = all.find(svg.substr(open + 2, close - open - 2));
    if (other == all.end()) throw std::runtime_error("no value for " + svg.substr(open, close - open + 1));
    const std::string text = other->second.empty() ? "" : read(folder / (other->second + ".svg"));
    const size_t first = text.find('>', text.find("<svg")) + 1;
    svg.replace(open, close - open + 1, text.empty() ? "" : text.substr(first, text.rfind("</svg>") - first));
  }
  return svg;
}

std::vector<Line> readLists(const fs::path& folder) {
  std::vector<fs::path> files = filesBelow(folder);
  std::erase_if(files, [](const fs::path& file) { return file.extension() != ".list"; });
  std::ranges::stable_sort(files, {}, [](const fs::path& file) { return std::distance(file.begin(), file.end()); });

  std::vector<Line> lines;
  Values names;
  for (const fs::path& file : files) {
    std::istringstream text(read(file));
    Values shared;
    int number = 0;
    for (std::string row; std::getline(text, row);) {
      number++;
      Line line{.folder = file.parent_path(),
                .place = file.lexically_relative(folder).string() + ":" + std::to_string(number)};
      std::istringstream in(row.substr(0, row.find("//")));
      for (std::string word; in >> word;) {
        const size_t equals = word.find('=');
        if (equals == std::string::npos) {
          line.words.push_back(word);
          continue;
        }
        const std::string value = word.substr(equals + 1);
        const auto named = names.find(value);
        line.values[word.substr(0, equals)] = named == names.end() ? value : named->second;
      }
      if (line.words.empty() && line.values.empty()) continue;
      if (line.words.empty()) throw std::runtime_error(line.place + ": the line says nothing to make");
      if (line.words[0] == "name") {
        if (line.words.size() % 2 == 0) throw std::runtime_error(line.place + ": a name has no value");
        for (size_t i = 1; i < line.words.size(); i += 2) names[line.words[i]] = line.words[i + 1];
      } else if (line.words[0] == "set") {
        shared = line.values;
      } else {
        line.values.insert(shared.begin(), shared.end());
        lines.push_back(std::move(line));
      }
    }
  }
  return lines;
}

}  // namespace bake
