/*
 * Lays out the cells of a picker list in one row and connects them to the pull gesture of the
 * scroll view. The constructor finds a picture for each choice, addCell puts it in a cell and
 * moves nextX_ on by the cell's width, and the choice is stored on the cell. When a cell is
 * pulled, the render callback reads that choice, notes the picture's size in pulledSize_ and asks
 * onNewItem for the part. The touch callback then hands part, event and size to onPulled.
 */
#include "app/ui/scene_draw/part_list.hpp"

#include "app/lib/spine_helper/spine_partial.hpp"
#include "engine/display/text.hpp"
#include "engine/graphics/texture.hpp"
#include "engine/run.hpp"
#include "lib/app.hpp"
#include "lib/graphics/display_ext.hpp"
#include "lib/graphics/images.hpp"
#include "lib/ui/component/tap.hpp"

namespace app {
namespace part_list {

using Picture = std::shared_ptr<engine::DisplayObject>;

constexpr double narrowestCell = 128, cellHeight = 290;

/// Null when the file is not among the assets.
Picture loadPicture(const std::string& file) {
  const auto size = lib::app().images->getImageInfo(file);
  const auto texture = size ? engine::run().textures->load(file) : nullptr;
  return texture ? std::make_shared<engine::Image>(texture, size) : nullptr;
}

/// A role's part without a thumbnail is shown itself. Null when the role has no such part.
Picture limbAsPicture(const PartChoice& choice) {
  // An unknown spine name gives a red square instead of null, so the choice keeps its cell and the
  // lack is visible.
  if (!SpineAnimeCombine::exists(choice.spineName)) {
    const auto missing = std::make_shared<engine::Rectangle>(0, 0, 128, 128);
    missing->setColor({1, 0, 0});
    return missing;
  }
  const auto part = std::make_shared<SpinePartial>(choice.spineName, std::vector<Partial>{{choice.prefix}},
                                                   PartOptions{.noCanvas = true, .noShadow = true});
  // Null makes the constructor leave the choice out before addCell, so nextX_ stays and the row
  // has no hole.
  if (part->surfaces().empty()) return nullptr;
  lib::zoomObject(*part, {150, 150}, lib::Fit::clamp);
  return part;
}

Picture pictureOf(const PartChoice& choice) {
  Picture picture = loadPicture(choice.thumbnail());
  if (!picture)
    return choice.prefix.empty() ? std::make_shared<engine::Rectangle>(0, 0, 200, 200) : limbAsPicture(choice);
  if (choice.mirrored()) picture->setXScale(-1);
  return picture;
}

// The gap counts as part of the cell's width, so half of it falls on each side of the picture.
double gapAfter(PartType type) { return type == PartType::face ? 50 : traits(type).isMember ? 60 : 30; }

}  // namespace part_list

PartList::PartList(const std::vector<PartChoice>& choices, Options options)
    : DragableScrollView({.width = options.size.width, .height = options.size.height, .padding = {20, 20}}) {
  using namespace part_list;
  const auto row = std::make_shared<engine::Group>();
  if (options.hasCutCell) {
    auto& scissors = addCell(*row, "custom_cut", loadPicture("assets/psd/fixed_buttons/images/cut.png"), 50);
    lib::Component::add<lib::Tap>(scissors, {.onTapEnded = [onCut = options.onCut] { onCut(); }});
  }
  for (const PartChoice& choice : choices) {
    const Picture picture = pictureOf(choice);
    if (!picture) continue;
    auto& cell = addCell(*row, choice.cellName(), picture, gapAfter(choice.type));
    cell.data<PartChoice>() = choice;
    if (lib::app().config.testMode)
      cell.add<engine::Text>(cell.name, 0, 0.42 * cellHeight, engine::Font::system, 30)->setColor({1, 1, 0, 0.5});
  }

  insertContent(row);
  attachNewCardRender([this, onNewItem = options.onNewItem](engine::DisplayObject& cell) -> PartRef {
    const auto* choice = cell.findData<PartChoice>();
    // The scissors cell carries no choice, so it yields no part.
    if (!choice) return nullptr;
    // The picture is found by its index, so addCell must keep inserting it right after the touch
    // area.
    const auto& picture = static_cast<engine::Group&>(cell).child(1);
    pulledSize_ = {picture.contentWidth(), picture.contentHeight()};
    return onNewItem(*choice);
  });
  onNewDragTouch([this, onPulled = options.onPulled](engine::DisplayObject& item, engine::TouchEvent& event) {
    onPulled(static_cast<CharacterPart&>(item), event, pulledSize_);
    return true;
  });
  render();
}

engine::Group& PartList::addCell(engine::Group& row, const std::string& name,
                                 std::shared_ptr<engine::DisplayObject> picture, double gap) {
  using namespace part_list;
  const lib::Config& config = lib::app().config;
  const auto cell = row.add<engine::Group>();
  cell->name = name;
  // The touch areas meet, so that a small finger between two pictures still gets one.
  const double width = std::max(picture->contentWidth(), narrowestCell) + gap;
  lib::newTouchArea(*cell, engine::Bounds::around({}, {width, cellHeight}));
  cell->insert(picture);

  const double scale = config.needToAdapt ? config.tabCellsScaleValue : 1;
  cell->setScale(scale);
  // The cell is centred on its x. At scale 1 a picture 100 wide with gap 30 gives 128 + 30 = 158,
  // so the first cell stands at 79 and the next one begins at 158.
  cell->setX(nextX_ + width * scale / 2);
  nextX_ += width * scale;
  return *cell;
}

}  // namespace app
