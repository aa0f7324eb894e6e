#include "cars.hpp"

#include <algorithm>
#include <cmath>
#include <nlohmann/json.hpp>
#include <set>
#include <sstream>
#include <stdexcept>

#include "collage.hpp"
#include "text.hpp"

namespace bake {

std::string Cars::Block::picture() const {
  return "images/scene/draw/blocks/" + name.substr(0, name.find('-')) + "/" + name + ".png";
}

bool Cars::Block::comesAlive() const {
  static const std::set<std::string> living{"guanzi", "guanzi2", "airscrew1", "airscrew2", "airscrew3", "stack1",
                                            "stack2", "stack3",  "animal",    "boy",       "girl"};
  const auto parts = piecesOf(name, '-');
  return parts.at(0) == "equips" || (parts[0] == "pasters" && living.contains(parts.at(1)));
}

Cars::Cars(const std::vector<Line>& lines) {
  for (const Line& line : lines) {
    if (line.words[0] != "car") continue;
    blame(line.place, [&] {
      Car car{line.words.at(1), line.place, {}};
      for (size_t i = 2; i < line.words.size(); ++i) {
        std::istringstream in(line.words[i]);
        Block block;
        char comma = 0, star = 0;
        std::getline(in, block.name, '@');
        if (!(in >> block.x >> comma >> block.y)) throw std::runtime_error(line.words[i] + " has no place");
        in >> star >> block.scale;
        car.blocks.push_back(block);
      }
      cars_.push_back(std::move(car));
    });
  }
}

void Cars::orderPicture(const std::string& path, const std::vector<Block>& shown, const std::vector<Block>& box,
                        Assets& assets) {
  double left = 1e9, top = 1e9, right = -1e9, bottom = -1e9;
  for (const Block& block : box) {
    const Image& image = assets.image(block.picture());
    const double width = image.width * std::abs(block.scale) / 2, height = image.height * std::abs(block.scale) / 2;
    left = std::min(left, block.x - width);
    right = std::max(right, block.x + width);
    top = std::min(top, block.y - height);
    bottom = std::max(bottom, block.y + height);
  }
  const int width = int(std::lround(right - left)), height = int(std::lround(bottom - top));
  std::vector<Snippet> snippets;
  std::ostringstream sources;
  sources << width << ' ' << height << '\n';
  for (const Block& block : shown) {
    snippets.push_back(
        {assets.file(block.picture()), block.x - left, block.y - top, block.scale, std::abs(block.scale)});
    sources << assets.digest(block.picture()) << ' ' << block.x - left << ' ' << block.y - top << ' ' << block.scale
            << '\n';
  }
  assets.picture(path, sources.str(), [=] { return Rendering{collage(snippets, width, height)}; });
}

void Cars::orderPictures(Assets& assets) const {
  for (const Car& car : cars_)
    blame(car.place, [&] {
      std::vector<Block> body = car.blocks;
      std::erase_if(body, [](const Block& block) { return block.isWheel(); });
      std::vector<Block> still = body;
      std::erase_if(still, [](const Block& block) { return block.comesAlive(); });
      orderPicture("car/" + car.key + "/body.png", still, body, assets);
    });
}

void Cars::writeDocuments(Assets& assets) const {
  for (const Car& car : cars_) {
    nlohmann::ordered_json info = nlohmann::ordered_json::array();
    for (const Block& block : car.blocks)
      info.push_back({{"name", block.name},
                      {"x", block.x},
                      {"y", block.y},
                      {"xScale", block.scale},
                      {"yScale", std::abs(block.scale)},
                      {"rotation", 0}});
    assets.write("car/" + car.key + "/data.json",
                 nlohmann::ordered_json{{"version", 1}, {"info", std::move(info)}}.dump() + "\n");
  }
}

}  // namespace bake
