#include "app/screens/card_list.hpp"

#include <algorithm>
#include <array>

#include "app/controls/slider_view.hpp"
#include "app/controls/widget_helper.hpp"
#include "app/layout/layout_loader.hpp"
#include "app/painting/material.hpp"
#include "app/screens/loading.hpp"
#include "lib/app.hpp"
#include "lib/graphics/color.hpp"
#include "lib/graphics/images.hpp"
#include "lib/touch/kvt_button.hpp"

namespace app {
namespace card_list {
namespace {

int cardsThatFit(double room, double cardLength) { return room / cardLength > 3.6 ? 3 : 2; }

std::shared_ptr<engine::Image> addField(lib::ImageButton& card, engine::Color color) {
  const auto field = lib::app().images->newImageRect(*card.face, image("field.png"));
  field->name = "field";
  field->setColor(color);
  return field;
}

}  // namespace

engine::Color colorOf(int cellId, int cellsPerPage) {
  static constexpr std::array ofFour{"#f4968d", "#c3d596", "#bdded3", "#94d3db"};
  static constexpr std::array ofSix{"#f4968d", "#e6c697", "#f0eaa8", "#c3d596", "#94d3db", "#a2bde1"};
  const int position = (cellId - 1) % cellsPerPage;
  return lib::hexColor(cellsPerPage <= 4 ? ofFour[position] : ofSix[position % ofSix.size()]);
}

std::string image(const std::string& file) { return LayoutLoader::getImagePath("select") + file; }

engine::Size cardSize() { return lib::app().images->getImageInfo(image("frame.png")).value(); }

engine::Size fieldSize() { return lib::app().images->getImageInfo(image("field.png")).value(); }

int rowsThatFit() { return cardsThatFit(lib::app().screen.rh, cardSize().height); }

int columnsThatFit() { return cardsThatFit(lib::app().screen.rw, cardSize().width); }

engine::Color pageNumberColor() {
  const auto document = LayoutLoader::createLayoutJson("gallery");
  const auto label = std::ranges::find(document->layout, "num", &LayoutElement::key);
  return label == document->layout.end() ? engine::Color{} : lib::hexColor(label->setting.value("prop").value());
}

std::shared_ptr<engine::Text> addTestLabel(engine::Group& card, const std::string& text, double fontSize) {
  const auto label = card.add<engine::Text>(text, 0, cardSize().height / 2, engine::Font::system, fontSize);
  label->name = "testLabel";
  label->setColor({1, 0, 0});
  return label;
}

lib::ButtonOptions roundButton(lib::Context& owner, const std::string& image,
                               lib::Callback<lib::ImageButton&> onRelease) {
  return {.image = image, .overScale = 0.95, .onEvent = WidgetHelper::tapThen(owner, std::move(onRelease))};
}

void placeAtTop(engine::DisplayObject& button, int place) {
  constexpr double fromEdge = 102, spacing = 200;
  const lib::ScreenBox& screen = lib::app().screen;
  const double inwards = fromEdge + (std::abs(place) - 1) * spacing;
  button.setPosition(place > 0 ? screen.l + inwards : screen.r - inwards, screen.t + fromEdge);
}

}  // namespace card_list

void CardListScene::showCards(lib::PagerOptions options, int& pageVariable) {
  constexpr double pagerRaise = 24;
  setGameBackScene();
  sndMgr->startCommonBg();
  cards_.emplace(pageVariable);
  addBackground();
  addGrid(options);
  addPager(SliderView::placeBelow(grid()) - engine::Point{0, pagerRaise});
  grid().swithToPageImmediatly(std::max(1, std::min(pageVariable, grid().getTotalPageNum())));
  thumbnails().finishVisible();
}

void CardListScene::addBackground() {
  const lib::ScreenBox& screen = lib::app().screen;
  const auto sky = view().add<engine::Rectangle>(screen.cx, screen.cy, screen.rw, screen.rh);
  setMaterial(*sky, card_list::image("bg.jpg"), sky->contentBounds());
  view().insert(LayoutLoader::createLayoutNode("select"));
}

void CardListScene::addGrid(lib::PagerOptions options) {
  constexpr double roomAroundCard = 100;
  const lib::ScreenBox& screen = lib::app().screen;
  options.width = screen.rw;
  options.height = screen.rh;
  options.paddings.cellW = card_list::cardSize().width + roomAroundCard;
  options.paddings.cellH = card_list::cardSize().height + roomAroundCard;
  options.autoBlank = true;
  cards_->grid = view().add<lib::PagerSlideView>(options);
  grid().name = "grid";
  grid().setPosition(screen.cx, screen.cy);
  grid().addFlipListener(guard([this] { sndMgr->flip(); }));
  grid().attachCellRender([this](const lib::PagerSlideViewCell& cell) { return newCard(cell.id); });
  grid().render();
}

std::shared_ptr<lib::ImageButton> CardListScene::newEmptyCard(int cellId,
                                                              const lib::Callback<lib::ImageButton&>& onRelease) {
  const auto card = lib::ui::newGroupButton({.defaultList = {{card_list::image("frame.png")}},
                                             .overScale = 0.99,
                                             .canMoved = true,
                                             .onEvent = WidgetHelper::tapThen(*this, onRelease)});
  card_list::addField(*card, card_list::colorOf(cellId, grid().getCellsPerPage()));
  if (!onRelease) lib::Component::disable(lib::KVTButton::name, *card);
  return card;
}

void CardListScene::slideCard(lib::ImageButton& card, const lib::PagerSlideViewCell& to, double time) {
  transMgr.to(card, {.time = time, .x = to.x, .y = to.y});
  const auto oldField = card.face->find("field");
  const auto newField = card_list::addField(card, card_list::colorOf(to.id, grid().getCellsPerPage()));
  card.face->insertAbove(*oldField, newField);
  transMgr.from(*newField, {.time = time, .alpha = 0});
}

void CardListScene::addTopButton(const char* name, const std::string& image, int place,
                                 lib::Callback<lib::ImageButton&> onRelease) {
  const auto button = lib::ui::newButton(card_list::roundButton(*this, image, std::move(onRelease)));
  button->name = name;
  card_list::placeAtTop(*button, place);
  view().insert(button);
}

void CardListScene::addBackButton(const std::string& image) {
  addTopButton("back", image, 1, [this](lib::ImageButton& button) {
    timerMgr.cancelAll();
    rememberPage();
    popAndLeave(button, SceneInfo::home());
  });
}

void CardListScene::popAndLeave(engine::DisplayObject& tapped, const SceneInfo& scene) {
  WidgetHelper::releaseAnimate(*this, tapped, [scene] { Loading::leaveFor(scene); });
}

}  // namespace app
