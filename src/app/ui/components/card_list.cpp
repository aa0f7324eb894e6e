#include "app/ui/components/card_list.hpp"

#include <algorithm>
#include <array>

#include "app/lib/graphics/material.hpp"
#include "app/model/loader/psd_loader/loader.hpp"
#include "engine/run.hpp"
#include "engine/scene/scenes.hpp"
#include "lib/app.hpp"
#include "lib/graphics/color.hpp"
#include "lib/graphics/images.hpp"
#include "lib/ui/component/kvt_button.hpp"

namespace app::card_list {
namespace {

std::string image(const char* file) { return std::string(imageFolder) + file; }

int cardsThatFit(double room, double cardLength) { return room / cardLength > 3.6 ? 3 : 2; }

engine::Color colorOf(int cellId, int cellsPerPage) {
  static constexpr std::array ofFour{"#f4968d", "#c3d596", "#bdded3", "#94d3db"};
  static constexpr std::array ofSix{"#f4968d", "#e6c697", "#f0eaa8", "#c3d596", "#94d3db", "#a2bde1"};
  const int position = (cellId - 1) % cellsPerPage;
  return lib::hexColor(cellsPerPage <= 4 ? ofFour[position] : ofSix[position % ofSix.size()]);
}

lib::Callback<lib::ButtonEvent> tapThen(lib::Context& owner, std::function<void(lib::ImageButton&)> onRelease) {
  return owner.guard([&owner, onRelease = std::move(onRelease)](lib::ButtonEvent event) {
    if (event.phase == lib::ButtonPhase::press) owner.sndMgr->tap();
    if (event.phase == lib::ButtonPhase::release) onRelease(event.target);
  });
}

}  // namespace

engine::Size cardSize() { return lib::app().images->getImageInfo(image("frame.png")).value(); }

engine::Size fieldSize() { return lib::app().images->getImageInfo(image("field.png")).value(); }

int rowsThatFit() { return cardsThatFit(lib::app().screen.rh, cardSize().height); }

int columnsThatFit() { return cardsThatFit(lib::app().screen.rw, cardSize().width); }

void addBackground(engine::Group& view) {
  const lib::ScreenBox& screen = lib::app().screen;
  const auto sky = view.add<engine::Rectangle>(screen.cx, screen.cy, screen.aw, screen.ah);
  setMaterial(*sky, image("bg.jpg"), sky->contentBounds());
  view.insert(LayoutLoader::createLayoutNode("select"));
}

std::shared_ptr<lib::PagerSlideView> addGrid(lib::Context& owner, engine::Group& view, lib::PagerOptions options) {
  constexpr double roomAroundCard = 100;
  const lib::ScreenBox& screen = lib::app().screen;
  options.width = screen.aw;
  options.height = screen.ah;
  options.paddings.cellW = cardSize().width + roomAroundCard;
  options.paddings.cellH = cardSize().height + roomAroundCard;
  options.autoBlank = true;
  const auto grid = view.add<lib::PagerSlideView>(options);
  grid->name = "grid";
  grid->setPosition(screen.cx, screen.cy);
  grid->addFlipListener(owner.guard([&owner] { owner.sndMgr->flip(); }));
  return grid;
}

engine::Point pagerPlace(const lib::PagerSlideView& grid) {
  const double lastRow = grid.y() + grid.getBoundary().yMax - grid.getBoundary().paddingY;
  return {grid.x(), (lastRow + lib::app().screen.b) / 2 - 24};
}

std::shared_ptr<lib::ImageButton> newCard(lib::Context& owner, const lib::PagerSlideView& grid, int cellId,
                                          std::function<void(lib::ImageButton&)> onRelease) {
  const auto card = lib::ui::newGroupButton({.defaultList = {{image("frame.png")}},
                                             .overScale = 0.99,
                                             .canMoved = true,
                                             .onEvent = tapThen(owner, onRelease)});
  const auto field = lib::app().images->newImageRect(*card->face, image("field.png"));
  field->name = "field";
  field->setColor(colorOf(cellId, grid.getCellsPerPage()));
  if (!onRelease) lib::Component::disable(lib::KVTButton::name, *card);
  return card;
}

std::shared_ptr<engine::Text> addTestLabel(engine::Group& card, const std::string& text, double fontSize) {
  const auto label = card.add<engine::Text>(text, 0, cardSize().height / 2, engine::Font::system, fontSize);
  label->name = "testLabel";
  label->setColor({1, 0, 0});
  return label;
}

lib::ButtonOptions roundButton(lib::Context& owner, const std::string& image,
                               std::function<void(lib::ImageButton&)> onRelease) {
  return {.image = image, .overScale = 0.95, .onEvent = tapThen(owner, std::move(onRelease))};
}

void placeAtTop(engine::DisplayObject& button, int place) {
  constexpr double fromEdge = 102, spacing = 200;
  const lib::ScreenBox& screen = lib::app().screen;
  const double inwards = fromEdge + (std::abs(place) - 1) * spacing;
  button.setPosition(place > 0 ? screen.l + inwards : screen.r - inwards, screen.t + fromEdge);
}

int rememberedPage(const std::string& variable, const lib::PagerSlideView& grid) {
  const int* page = std::any_cast<int>(&engine::run().scenes->variables[variable]);
  return page ? std::max(1, std::min(*page, grid.getTotalPageNum())) : 1;
}

void rememberPage(const std::string& variable, const lib::PagerSlideView& grid) {
  engine::run().scenes->variables[variable] = grid.getCurrentPageNo();
}

}  // namespace app::card_list
