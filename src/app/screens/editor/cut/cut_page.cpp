#include "app/screens/editor/cut/cut_page.hpp"

#include <utility>

#include "app/character/custom_group.hpp"
#include "app/character/head_group.hpp"
#include "app/layout/layout_loader.hpp"
#include "app/painting/material.hpp"
#include "app/screens/editor/cut/tutorial_view.hpp"
#include "app/screens/editor/editor_sounds.hpp"
#include "app/screens/editor/page_button.hpp"
#include "lib/app.hpp"
#include "lib/graphics/images.hpp"
#include "lib/touch/base_button.hpp"

namespace app {
namespace cut_page {

std::shared_ptr<CutPart> newTargetGroup(PartType type) {
  if (type == PartType::face) return std::make_shared<HeadGroup>();
  return std::make_shared<CustomGroup>(type);
}

bool comesInPairs(PartType type) {
  return type == PartType::eye || type == PartType::eyebrow || type == PartType::hand || type == PartType::leg;
}

/// Returns a copy beside the group in its parent, mirrored about the group's origin.
std::shared_ptr<CutPart> cloneTargetGroup(const CutPart& group) {
  const auto copy = group.parent()->add<CustomGroup>(group.type);
  copy->setPosition(group.position());
  for (const CutoffObjectFree* piece : group.pieces()) {
    const auto twin = CutoffObjectFree::create({{.material = piece->materialName()}, piece->toPieceData().vertices});
    copy->addCutoffInLocalPosition(twin);
    twin->setPosition(-piece->x(), piece->y());
    twin->setRotation(-piece->rotation());
    twin->setScale(-piece->xScale(), piece->yScale());
  }
  return copy;
}

}  // namespace cut_page

CutPage::CutPage(lib::Context& ctx)
    : ctx_(ctx),
      fsm_(State::daemon,
           {{Event::show, {State::daemon}, State::ready, [this] { onShow(); }},
            {Event::startCut, {State::daemon, State::ready}, State::cutMode, [this] { onCutStarts(); }},
            {Event::addCut, {State::complete}, State::addCutMode, [this] { onCutStarts(); }},
            {Event::cancelCut, {State::cutMode}, State::ready, [this] { onCutEnds(); }},
            {Event::cancelAddCut, {State::addCutMode}, State::complete, [this] { onCutEnds(); }},
            {Event::cutComplete, {State::cutMode, State::addCutMode}, State::complete, [this] { onCutEnds(); }},
            {Event::hide, {State::ready, State::cutMode, State::complete}, State::daemon, [this] { onHide(); }}}) {
  const auto& screen = lib::app().screen;
  name = "cutPage";
  setVisible(false);

  const auto desk = add<engine::Group>();
  const auto table = desk->add<engine::Rectangle>(screen.cx, screen.cy, screen.rw, screen.rh);
  setMaterial(*table, "assets/images/scene/draw/table.jpg", screen.bounds());
  lib::addTouchBlocker(*table);
  desk->insert(LayoutLoader::createLayoutNode("cutting"));
  background_ = Sliding(ctx, desk, {-screen.rw, 0});
  sheets_ = add<engine::Group>();

  pieces_ = add<CutPieces>(ctx);
  pieces_->listen<CutPieces::Emptied>([this](auto&) { showButtons(); });

  materialPicker_ = add<MaterialPicker>(ctx);
  materialPicker_->listen<MaterialPicker::SetMaterial>([this](auto& event) {
    if (sheet_) sheet_->changeMaterial(event.current);
  });
  papers_ = Sliding(ctx, materialPicker_, {-MaterialPicker::reach, 0});
  createButtons();
}

void CutPage::createButtons() {
  const auto& screen = lib::app().screen;
  const engine::Point topLeft{screen.l + pageButtonMargin, screen.t + pageButtonMargin};
  const engine::Point topRight{screen.r - pageButtonMargin, topLeft.y};
  const engine::Point aboveMiddle{topRight.x, screen.cy - pageButtonMargin};
  const engine::Point belowMiddle{topRight.x, screen.cy + pageButtonMargin};
  const engine::Point left{-pageButtonWayOut, 0}, right{pageButtonWayOut, 0}, up{0, -pageButtonWayOut};
  const auto button = [this](const PageButton& options) { return createButton(ctx_, *this, options); };
  const auto help = [this] {
    if (fsm_.current() == State::complete && !find("help")) add<TutorialView>(ctx_);
  };
  closeButton_ = button({"closeButton", "cut_free_close.png", topLeft, left, [this] { close(); }});
  helpButton_ = button({"helpButton", "help.png", belowMiddle, right, help});
  completeButton_ = button({"completeButton", "confirm0.png", topRight, up, [this] { confirm(); }});
  addButton_ = button({"addButton", "add_cut_paper.png", aboveMiddle, right, [this] { addSheet(); }});
  resetButton_ = button({"resetButton", "reset_cut.png", topLeft, left, [this] { reset(); }});
  cancelButton_ = button({"cancelButton", "cut_free_close.png", topRight, right, [this] { cancel(); }});
}

Sliding CutPage::createTab() {
  using enum PartType;
  const auto& images = *lib::app().images;
  const std::string folder = "assets/images/scene/draw/";
  const auto tab = add<engine::Group>();
  tab->name = "tab";
  images.newImageRect(*tab, folder + "color_picker/tab.png");
  for (const PartType type : {beard, body, eye, eyebrow, face, glasses, hair, hand, horn, leg, mouth, nose}) {
    const auto icon = images.newImageRect(*tab, folder + traits(type).name + ".png");
    icon->name = traits(type).name;
    icon->setScale(0.6);
    icon->setVisible(false);
  }
  tab->setPosition(lib::app().screen.cx, lib::app().screen.t + tab->height() / 2 - 20);
  lib::addTouchBlocker(*tab);
  return {ctx_, tab, {0, -tab->height()}};
}

void CutPage::startCut(PartType type) { open(Event::startCut, type); }

void CutPage::show(PartType type) { open(Event::show, type); }

void CutPage::open(Event event, PartType type) {
  if (!fsm_.can(event)) return;
  if (fsm_.current() == State::ready) pieces_->releaseTargetGroup()->remove();
  setVisible(true);
  pieces_->setTargetGroup(cut_page::newTargetGroup(type));
  materialPicker_->setIndicator(type);
  fsm_.fire(event);
}

void CutPage::showBackground() {
  if (!background_.isShown()) background_.show(Sliding::slideTime, [this] { dispatch(Covering{true}); });
}

void CutPage::onShow() {
  showBackground();
  showButtons();
  blockTouch();
}

void CutPage::onCutStarts() {
  showBackground();
  pieces_->showContours();
  createCutPaper();
  showButtons();
  blockTouch();
}

void CutPage::onCutEnds() {
  dropCutPaper();
  pieces_->showWhole();
  showButtons();
  blockTouch();
}

void CutPage::onHide() {
  if (const auto help = find("help")) help->remove();  // a finger that held a button has lifted behind it
  dropCutPaper();
  showButtons();
  dispatch(Covering{false});
  background_.hide(Sliding::slideTime, [this] { setVisible(false); });
  blockTouch();
}

void CutPage::createCutPaper() {
  sheet_ = sheets_->add<FreeCut>(materialPicker_->getCurrent());
  sheetTouched_ = false;
  sheet_->listen<DrawBegan>([this](auto&) {
    sheetTouched_ = true;
    showButtons();
  });
  sheet_->listen<Draw>([this](Draw& step) { editorSounds(ctx_).cut(step.dx * step.dx + step.dy * step.dy); });
  sheet_->listen<DrawRelease>([this](auto&) { editorSounds(ctx_).stopCut(); });
  sheet_->listen<FreeCut::CutComplete>([this](auto& cut) { takePiece(cut.piece); });

  ctx_.transMgr.from(*sheet_, {.time = Sliding::slideTime,
                               .easing = engine::Easing::outQuad,
                               .x = -lib::app().screen.rw,
                               .onComplete = [this](auto& arrived) {
                                 if (&arrived == sheet_.get()) sheet_->setDrawable(true);
                               }});
}

void CutPage::takePiece(const std::shared_ptr<CutoffObjectFree>& piece) {
  pieces_->addPiece(piece);
  const PartRef part = pieces_->target();
  if (hasRoomFor(std::vector(cut_page::comesInPairs(part->type) ? 2 : 1, part)))
    editorSounds(ctx_).cutComplete();
  else
    pieces_->throwAway(*piece);
  ctx_.transMgr.to(*sheet_, {.time = Sliding::slideTime, .alpha = 0});
  fsm_.fire(Event::cutComplete);
}

void CutPage::dropCutPaper() {
  if (!sheet_) return;
  sheet_->setDrawable(false);
  ctx_.transMgr.to(*std::exchange(sheet_, nullptr), {.time = Sliding::slideTime,
                                                     .easing = engine::Easing::outQuad,
                                                     .x = -lib::app().screen.rw,
                                                     .onComplete = [](auto& gone) { gone.remove(); }});
}

void CutPage::addSheet() { fsm_.fire(fsm_.current() == State::ready ? Event::startCut : Event::addCut); }

void CutPage::reset() {
  if (!sheet_) return;
  sheet_->resetCut();
  sheetTouched_ = false;
  showButtons();
  blockTouch();
}

void CutPage::cancel() {
  lib::ignoreDrumming(*this);  // the way to confirm the part comes to the same place
  if (fsm_.current() == State::ready || fsm_.current() == State::cutMode)
    close();
  else
    fsm_.fire(Event::cancelAddCut);
}

void CutPage::close() {
  if (!fsm_.fire(Event::hide)) return;
  pieces_->releaseTargetGroup()->remove();
  dispatch(Close{});
}

void CutPage::confirm() {
  if (pieces_->empty() || !fsm_.fire(Event::hide)) return;
  const auto target = pieces_->releaseTargetGroup();
  target->centering();
  dispatch(Complete{target, cut_page::comesInPairs(target->type) ? cut_page::cloneTargetGroup(*target) : nullptr});
}

void CutPage::showButtons() {
  const bool ready = fsm_.current() == State::ready;
  const bool cutting = sheet_ != nullptr;
  const bool arranging = fsm_.current() == State::complete;
  papers_.setShown(ready || (cutting && !sheetTouched_));
  resetButton_.setShown(cutting && sheetTouched_);
  cancelButton_.setShown(ready || cutting);
  closeButton_.setShown(arranging);
  addButton_.setShown(ready || arranging);
  helpButton_.setShown(arranging);
  completeButton_.setShown(arranging && !pieces_->empty());
}

void CutPage::blockTouch() {
  ctx_.timerMgr.setTimeout(Sliding::slideTime, [blocker = lib::newTouchBlocker(*this)] { blocker->remove(); });
}

}  // namespace app
