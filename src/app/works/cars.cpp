#include "app/works/cars.hpp"

#include <cmath>
#include <nlohmann/json.hpp>

#include "app/character/character_document.hpp"
#include "lib/app.hpp"
#include "lib/files/data.hpp"
#include "lib/graphics/images.hpp"
#include "lib/text/split.hpp"

namespace app {
namespace cars {

using engine::Json;

constexpr const char* lockRecord = "lock.data";
constexpr const char* gifts[] = {"pasters-flower-nil-14", "pasters-crown-nil-15", "pasters-paw-nil-16",
                                 "pasters-moon-nil-18", "pasters-rainbow-nil-19"};
constexpr size_t mostBlocks = 100;

/// Returns the element that a record describes, or nothing if a value is damaged or the block has no picture.
std::optional<CarDocument::Element> readElement(const Json& record) {
  const auto number = [&](const char* key, double most) {
    const double value = record.at(key).get<double>();
    if (!(std::abs(value) <= most)) throw std::out_of_range(key);
    return value;
  };
  try {
    CarDocument::Element element{.block = {record.at("name").get<std::string>()},
                                 .position = {number("x", 1e4), number("y", 1e4)},
                                 .xScale = number("xScale", 10),
                                 .yScale = number("yScale", 10),
                                 .rotation = number("rotation", 360)};
    const bool isKnown =
        isPlainName(element.block.name) && lib::app().images->getImageInfo(element.block.getBlockPath());
    if (isKnown && element.xScale * element.yScale != 0) return element;
  } catch (const std::exception&) {
  }
  lib::app().log.debug("a block of a car is left out: " + record.dump(-1, ' ', false, Json::error_handler_t::replace));
  return std::nullopt;
}

}  // namespace cars

std::vector<std::string> CarBlock::getBlockInfo() const {
  const auto parts = lib::fastSplit(name, '-');
  std::vector<std::string> info(parts.begin(), parts.end());
  info.resize(std::max<size_t>(info.size(), 4));
  return info;
}

CarBlock::Type CarBlock::getBlockType() const {
  const std::string category = getBlockInfo()[0];
  return category == "wheels" ? Type::wheel : category == "pasters" ? Type::paster : Type::body;
}

bool CarBlock::checkEllipticalWheel() const { return getBlockType() == Type::wheel && getBlockInfo()[1] != "round"; }

std::string CarBlock::getBlockPath() const {
  return "assets/images/scene/draw/blocks/" + getBlockInfo()[0] + "/" + name + ".png";
}

std::optional<CarDocument> CarDocument::load(const CarSource& source) {
  const auto root = lib::Data::loadJson(source.folder + "data.json", source.directory);
  if (!root || !root->is_object() || !root->contains("info")) return std::nullopt;
  CarDocument document;
  for (const engine::Json& record : root->at("info")) {
    if (document.info.size() == cars::mostBlocks) break;
    if (auto element = cars::readElement(record)) document.info.push_back(std::move(*element));
  }
  return document;
}

std::vector<CarSource> sampleCars() {
  std::vector<CarSource> sources;
  const auto folder = [&] { return "assets/car/" + std::to_string(sources.size() + 1) + "/"; };
  while (lib::app().images->getImageInfo(folder() + "body.png"))
    sources.push_back({folder(), engine::Directory::resource});
  return sources;
}

std::vector<std::string> carLevels() {
  const auto list = lib::Data::loadJson("assets/levels/build/levels.setting", engine::Directory::resource);
  return list ? list->get<std::vector<std::string>>() : std::vector<std::string>();
}

std::vector<CarBlock> Gifts::locked() {
  engine::Json all = engine::Json::object();
  for (const char* name : cars::gifts) all[name] = true;
  const engine::Json record = lib::Data::load(cars::lockRecord, all);
  std::vector<CarBlock> blocks;
  for (const char* name : cars::gifts)
    if (record.value(name, engine::Json(true)) != false) blocks.push_back({name});
  return blocks;
}

bool Gifts::unlock(const CarBlock& gift) {
  engine::Json record = engine::Json::object();
  for (const char* name : cars::gifts) record[name] = false;
  for (const CarBlock& block : locked()) record[block.name] = block.name != gift.name;
  return lib::Data::save(cars::lockRecord, record);
}

}  // namespace app
