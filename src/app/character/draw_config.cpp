#include "app/character/draw_config.hpp"

#include <algorithm>

#include "engine/run.hpp"
#include "lib/app.hpp"
#include "lib/files/data.hpp"

namespace app {
namespace draw_config {

constexpr DrawConfig::Pen eraser{.color = "#ffffff", .filename = "eraser.png", .eraserMode = true};
// clang-format off
constexpr DrawConfig::Pen pens[] = {
    eraser, {"#efffff", "#9a9595"}, {"#fce3d2"}, {"#dc9857"}, {"#b26e29"}, {"#823d00"}, {"#4c1c01"}, {"#c01a17"},
    {"#fa2300"}, {"#ff3000"}, {"#f87f00"}, {"#efa500"}, {"#ffde00"}, {"#bdbf2c"}, {"#cfef8a"}, {"#65bc13"},
    {"#00a600"}, {"#044b04"}, {"#74e7b0"}, {"#cdffff", "#9a9595"}, {"#00fbfb"}, {"#71d5e7"}, {"#00b5c3"}, {"#007393"},
    {"#83caff"}, {"#2f6eff"}, {"#571a7c"}, {"#7c1a7d"}, {"#e137eb"}, {"#ff73b8"}, {"#fa97a3"}, {"#bdc6cb"},
    {"#4c4a4a"}, {"#000000"}};
// clang-format on

constexpr std::string_view papers[] = {
    "1",     "2",     "3",     "3000",  "3001",  "100",   "102",   "104",   "105",   "107",  "305",   "730",
    "800",   "812",   "1064",  "1060",  "1061",  "902",   "901",   "900",   "2221",  "2300", "1820",  "1821",
    "1792",  "1710",  "2510",  "2620",  "2700",  "2710",  "2800",  "2810",  "2900",  "2912", "6000",  "5000",
    "5001",  "4000",  "3900",  "106",   "740",   "810",   "1070",  "1010",  "2001",  "1810", "1791",  "1793",
    "2910",  "3920",  "3910",  "9010",  "9011",  "9012",  "9013",  "9014",  "2911",  "9015", "9016",  "9017",
    "9018",  "9019",  "9020",  "9021",  "9022",  "9023",  "9024",  "9025",  "9026",  "9027", "10000", "10001",
    "10002", "10003", "10004", "10005", "10006", "10007", "10008", "10009", "10010", "10011"};

lib::Json load(const std::string& file) {
  auto list = lib::Data::loadJson(file, engine::Directory::resource);
  if (!list || list->empty()) throw engine::Error(file + " is missing");
  return std::move(*list);
}

}  // namespace draw_config

DrawConfig::DrawConfig()
    : useSmallSizeImage(lib::app().screen.ratio < 0.7), roleScale(std::clamp(lib::app().screen.rh / 2048, 1.0, 1.33)) {
  draw_config::load("assets/role_info.json").get_to(roles);
  draw_config::load("assets/parts_order_config.json").get_to(partsList_);
  draw_config::load("assets/thumbnails/scale_info.json").get_to(thumbScaleInfo_);
}

ScaleRange DrawConfig::getComponentScaleRange(PartType type, std::string_view partName) {
  const bool ownRange =
      partName == "headGroup/custom" || partName.ends_with("/5630_l") || partName.ends_with("/5630_r");
  return ownRange ? ScaleRange{0.5, 0.5} : traits(type).scale;
}

double DrawConfig::getCustomComponentScaleValue(engine::Size size, PartType type) {
  const engine::Size usual = traits(type).wh;
  if (usual.width == 0) return 1;
  return std::min({1.0, usual.width / size.width, usual.height / size.height});
}

double DrawConfig::headScaleOnBody(engine::Size face) const {
  return std::min({1.0, headRect.width / face.width, headRect.height / face.height}) * headAttachRatio * roleScale;
}

std::span<const std::string> DrawConfig::partsList(std::string_view name) const {
  const auto found = partsList_.find(name);
  if (found == partsList_.end()) return {};
  return found->second;
}

std::optional<std::string> DrawConfig::getDefaultComponent(PartType type) const {
  const auto names = partsList(type);
  if (names.empty()) return {};
  return traits(type).name + "/" + names.front();
}

std::optional<double> DrawConfig::thumbScale(const std::string& path) const {
  const auto found = thumbScaleInfo_.find(path);
  if (found == thumbScaleInfo_.end()) return {};
  return found->second;
}

std::string DrawConfig::getTexturePath(std::string_view material) {
  return std::string(texturesBaseDir).append(material).append(".jpg");
}

std::span<const std::string_view> DrawConfig::fillColors() { return draw_config::papers; }

std::span<const DrawConfig::Pen> DrawConfig::colors() { return draw_config::pens; }

const DrawConfig& drawConfig() { return lib::app().shared<DrawConfig>(); }

}  // namespace app
