#include "lib/graphics/sprite_sheet_packer.hpp"

#include <algorithm>
#include <nlohmann/json.hpp>
#include <numeric>

#include "engine/graphics/capture.hpp"
#include "engine/json/json.hpp"
#include "engine/run.hpp"
#include "lib/core/random.hpp"

namespace lib {
namespace {

/// An empty rectangle into which a later box can go.
struct Block {
  double x, y, width, height;
  double area() const { return width * height; }
  bool fits(engine::Size box) const { return box.width <= width && box.height <= height; }
  bool matches(engine::Size box) const { return box.width == width || box.height == height; }

  /// Returns what is left when a box takes the top left corner: a block to its right and one below it. The longer cut
  /// goes along the larger of the two.
  std::vector<Block> split(engine::Size box) const {
    const double right = width - box.width, below = height - box.height;
    const bool rightIsLarger = right * box.height > below * box.width;
    std::vector<Block> rest{{x + box.width, y, right, rightIsLarger ? height : box.height},
                            {x, y + box.height, rightIsLarger ? box.width : width, below}};
    std::erase_if(rest, [](const Block& block) { return block.area() <= 0; });
    return rest;
  }
};

/// Places boxes one after the other, in free blocks where they fit, and otherwise in a new column or row.
class BothSmart {
 public:
  engine::Point place(engine::Size box) {
    const auto better = [&](const Block& a, const Block& b) {
      return std::pair(!a.matches(box), a.area()) < std::pair(!b.matches(box), b.area());
    };
    auto best = free_.end();
    for (auto block = free_.begin(); block != free_.end(); ++block)
      if (block->fits(box) && (best == free_.end() || better(*block, *best))) best = block;
    if (best == free_.end()) return grow(box);
    const Block taken = *best;
    free_.erase(best);
    const auto rest = taken.split(box);
    free_.insert(free_.end(), rest.begin(), rest.end());
    return {taken.x, taken.y};
  }
  engine::Size size() const { return size_; }

 private:
  engine::Point grow(engine::Size box) {
    const double higher = box.height - size_.height, wider = box.width - size_.width;
    const double columnWaste = higher > 0 ? size_.width * higher : box.width * -higher;
    const double rowWaste = wider > 0 ? size_.height * wider : box.height * -wider;
    if (columnWaste < rowWaste || size_ == engine::Size{}) {
      const engine::Point corner{size_.width, 0};
      if (higher > 0) free_.push_back({0, size_.height, size_.width, higher});
      if (higher < 0) free_.push_back({size_.width, box.height, box.width, -higher});
      size_ = {size_.width + box.width, std::max(size_.height, box.height)};
      return corner;
    }
    const engine::Point corner{0, size_.height};
    if (wider > 0) free_.push_back({size_.width, 0, wider, size_.height});
    if (wider < 0) free_.push_back({box.width, size_.height, -wider, box.height});
    size_ = {std::max(size_.width, box.width), size_.height + box.height};
    return corner;
  }

  std::vector<Block> free_;
  engine::Size size_;
};

}  // namespace

PackedBoxes packBoxes(std::span<const engine::Size> boxes) {
  std::vector<size_t> order(boxes.size());
  std::iota(order.begin(), order.end(), 0);
  std::ranges::stable_sort(order, std::greater(), [&](size_t i) { return boxes[i].width * boxes[i].height; });
  BothSmart packer;
  PackedBoxes packed{std::vector<engine::Point>(boxes.size()), {}};
  for (const size_t i : order) packed.places[i] = packer.place(boxes[i]);
  packed.size = packer.size();
  return packed;
}

void SpritePacker::addImage(const std::shared_ptr<engine::DisplayObject>& image) {
  if (image->name.empty()) image->name = getUID(12);
  group_->insert(image);
  image->setRotation(0);
  image->setScale(1);
}

void SpritePacker::addImages(std::span<const std::shared_ptr<engine::DisplayObject>> images) {
  for (const auto& image : images) addImage(image);
}

void SpritePacker::pack() {
  std::vector<engine::Size> boxes;
  for (const auto& image : group_->children()) boxes.push_back({image->width() + padding_, image->height() + padding_});
  const PackedBoxes packed = packBoxes(boxes);
  // The padding lies between the pictures and not around them, so that the sheet begins with the first one.
  for (size_t i = 0; i < boxes.size(); ++i) {
    const engine::DisplayObject& image = *group_->children()[i];
    const engine::Bounds own = image.localBounds();
    group_->children()[i]->setPosition(packed.places[i] - engine::Point{own.xMin, own.yMin});
  }
  if (!boxes.empty()) size_ = {packed.size.width - padding_, packed.size.height - padding_};
}

engine::Result SpritePacker::write_sprite_file() const {
  if (size_.width <= 0 || size_.height <= 0) return {"Pack nothing!!!"};
  engine::Json frames = engine::Json::array();
  for (const auto& image : group_->children()) {
    const engine::Bounds own = image->localBounds();
    frames.push_back({{"x", image->x() + own.xMin},
                      {"y", image->y() + own.yMin},
                      {"width", own.width()},
                      {"height", own.height()},
                      {"spriteName", image->name}});
  }
  if (auto saved = engine::savePicture(*group_, filename_ + ".png", 1, fileRoot_); !saved) return saved;
  return engine::run().files->write(filename_ + ".json", engine::printJson(frames), fileRoot_);
}

}  // namespace lib
