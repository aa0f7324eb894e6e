// Makes the pictures and documents of assets/ from the drawings and lists in art/.   bake ROOT
#include "assets.hpp"
#include "characters.hpp"
#include "courses.hpp"
#include "dances.hpp"
#include "layout.hpp"
#include "level.hpp"
#include "list.hpp"
#include "materials.hpp"
#include "sheets.hpp"

#include <fcntl.h>
#include <sys/file.h>

#include <cstdlib>
#include <iostream>

namespace {

namespace fs = std::filesystem;

fs::path cacheFolder() {
  if (const char* chosen = std::getenv("PAPER_FRIENDS_CACHE")) return chosen;
  const char* home = std::getenv("HOME");
  return fs::path(home ? home : "/tmp") / ".cache/paper-friends";
}

/// Pictures are made anew when the code that renders them changes.
std::string recipe(const fs::path& root) {
  std::string text;
  for (const char* file : {"picture.cpp", "paper.cpp", "drawing.cpp", "collage.cpp"}) text += bake::read(root / "tools/bake" / file);
  return text;
}

void orderPictures(bake::Assets& assets, const std::vector<bake::Line>& lines) {
  for (const bake::Line& line : lines) {
    if (line.words[0].find('.') == std::string::npos) continue;
    if (line.words.size() != 2) throw std::runtime_error(line.place + ": expected a file and a drawing");
    try {
      assets.picture(line.words[0], line.drawing(line.words[1]));
    } catch (const std::exception& error) {
      throw std::runtime_error(line.place + ": " + error.what());
    }
  }
}

void writeImageInfo(bake::Assets& assets) {
  std::string text = "{";
  for (const auto& [path, image] : assets.images())
    text += (text.size() == 1 ? "\n\"assets/" : ",\n\"assets/") + path + "\":[" + std::to_string(image.width) + "," +
            std::to_string(image.height) + "]";
  assets.write("image_info.json", text + "\n}\n");
}

/// What ships with the app as others made it, and their names.
void copyWorkOfOthers(bake::Assets& assets, const fs::path& art) {
  assets.write("fonts/app.ttf", bake::read("/usr/share/fonts/truetype/quicksand/Quicksand-Bold.ttf"));
  assets.write("credits.txt", bake::read(art / "credits.txt"));
}

}  // namespace

int main(int argc, char** argv) try {
  if (argc != 2) {
    std::cerr << "bake ROOT\n";
    return 2;
  }
  const fs::path root = argv[1], folder = root / "assets";
  fs::create_directories(folder);
  const int lock = open((folder / ".lock").c_str(), O_CREAT | O_RDWR, 0644);  // two builds may share the folder
  flock(lock, LOCK_EX);

  const std::vector<bake::Line> lines = bake::readLists(root / "art");
  bake::Assets assets(folder, cacheFolder(), recipe(root));
  bake::Characters characters(lines);
  bake::Courses courses(lines, characters);
  orderPictures(assets, lines);
  bake::orderMaterials(lines, assets);
  characters.orderPictures(assets);
  assets.render();
  characters.orderThumbnails(assets);
  courses.orderPictures(assets);
  assets.render();
  characters.writeDocuments(assets);
  bake::writeDances(root / "art/dances", assets);
  bake::writeLayouts(root / "art/layouts", assets);
  bake::writeLevels(lines, assets);
  courses.writeDocuments(assets);
  bake::writeSheets(lines, assets);
  writeImageInfo(assets);
  copyWorkOfOthers(assets, root / "art");
  assets.finish();
  return 0;
} catch (const std::exception& error) {
  std::cerr << error.what() << "\n";
  return 1;
}
