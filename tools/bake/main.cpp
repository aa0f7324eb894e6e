// bake ROOT: makes ROOT/assets/ from the drawings and lists in ROOT/art/ and the scores in ROOT/sound/.
#include <iostream>

#include "assets.hpp"
#include "cars.hpp"
#include "characters.hpp"
#include "courses.hpp"
#include "dances.hpp"
#include "layout.hpp"
#include "level.hpp"
#include "list.hpp"
#include "materials.hpp"
#include "sheets.hpp"
#include "sounds.hpp"
#include "text.hpp"

namespace {

namespace fs = std::filesystem;

/// Orders a picture for each line "FILE DRAWING ...". Only these lines have a dot in their first word.
void orderPictures(bake::Assets& assets, const std::vector<bake::Line>& lines) {
  for (const bake::Line& line : lines) {
    if (line.words[0].find('.') == std::string::npos) continue;
    assets.makeFor(line.place, [&] {
      if (line.words.size() != 2) throw std::runtime_error("expected a file and a drawing");
      assets.picture(line.words[0], line.drawing(line.words[1]));
    });
  }
}

/// Writes the list of all pictures with their sizes.
void writeImageInfo(bake::Assets& assets) {
  std::string text = "{";
  for (const auto& [path, image] : assets.images())
    text += (text.size() == 1 ? "\n\"assets/" : ",\n\"assets/") + path + "\":[" + std::to_string(image.width) + "," +
            std::to_string(image.height) + "]";
  assets.write("image_info.json", text + "\n}\n");
}

/// Copies what ships as it is: the font, the credits, the page for parents, and the settings of the sound library.
void copyWholeFiles(bake::Assets& assets, const fs::path& art) {
  assets.write("fonts/app.ttf", bake::read("/usr/share/fonts/truetype/quicksand/Quicksand-Bold.ttf"));
  assets.write("openal.conf", bake::read(art / "openal.conf"));
  assets.write("credits.txt", bake::read(art / "credits.txt"));
  assets.write("parents.html", bake::read(art / "parents.html"));
}

}  // namespace

int main(int argc, char** argv) try {
  if (argc != 2) {
    std::cerr << "bake ROOT\n";
    return 2;
  }
  const fs::path root = argv[1];
  bake::Assets assets(root / "assets", PICTURE_RECIPE);
  const std::vector<bake::Line> lines = bake::readLists(root / "art");
  bake::Characters characters(lines);
  bake::Courses courses(lines, characters);
  const bake::Cars cars(lines);
  bake::orderSounds(root / "sound", SOUND_RECIPE, assets);  // these come first because a tune takes longest
  orderPictures(assets, lines);
  bake::orderMaterials(lines, assets);
  characters.orderPictures(assets);
  assets.render();
  characters.orderThumbnails(assets);
  courses.orderPictures(assets);
  cars.orderPictures(assets);
  assets.render();
  characters.writeDocuments(assets);
  bake::writeDances(root / "art/dances", "template", assets);
  bake::writeDances(root / "art/play", "play", assets);
  bake::writeLayouts(root / "art/layouts", assets);
  bake::writeLevels(lines, assets);
  courses.writeDocuments(assets);
  cars.writeDocuments(assets);
  bake::writeSheets(lines, assets);
  writeImageInfo(assets);
  copyWholeFiles(assets, root / "art");
  assets.sweep();
  return 0;
} catch (const std::exception& error) {
  std::cerr << error.what() << "\n";
  return 1;
}
