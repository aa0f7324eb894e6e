/*
 * Moves whole files between disk and strings in binary mode, so that line ends stay as they are,
 * and lists folders with all their subfolders.
 */
#include "files.hpp"

#include <algorithm>
#include <fstream>
#include <sstream>
#include <stdexcept>

namespace bake {

namespace fs = std::filesystem;

std::string read(const fs::path& file) {
  std::ifstream in(file, std::ios::binary);
  if (!in) throw std::runtime_error("cannot read " + file.string());
  std::ostringstream text;
  text << in.rdbuf();
  return text.str();
}

void write(const fs::path& file, const std::string& text) {
  std::ofstream out(file, std::ios::binary);
  // The flush brings a failed write to light here, since the stream's destructor would swallow it.
  if (!(out << text).flush()) throw std::runtime_error("cannot write " + file.string());
}

std::vector<fs::path> filesBelow(const fs::path& folder) {
  std::vector<fs::path> files;
  for (const auto& entry : fs::recursive_directory_iterator(folder))
    if (!entry.is_directory()) files.push_back(entry.path());
  // The iterator's own order is unspecified.
  std::sort(files.begin(), files.end());
  return files;
}

}  // namespace bake
