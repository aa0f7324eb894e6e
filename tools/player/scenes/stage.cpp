#include "stage.hpp"

#include <algorithm>

#include "app/character/draw_config.hpp"
#include "app/character/member_container.hpp"
#include "app/painting/material.hpp"
#include "app/screens/play/actions.hpp"
#include "app/works/course.hpp"
#include "app/works/works.hpp"
#include "engine/run.hpp"
#include "lib/app.hpp"
#include "lib/controls/image_button.hpp"
#include "lib/graphics/display_ext.hpp"

namespace scenes {
namespace {

using engine::Point;

/// The place and the size of one character on the stage.
struct Mark {
  Point feet;
  double height;
};
const std::vector<Mark> solo = {{{768, 1720}, 1350}};
const std::vector<Mark> chorus = {
    {{510, 1130}, 700}, {{1026, 1130}, 700}, {{290, 1720}, 720}, {{1246, 1720}, 720}, {{768, 1790}, 780}};

constexpr int stills = 12;  // how often a film strip shows each character

std::vector<Mark> filmStrip() {
  std::vector<Mark> marks;
  for (int i = 0; i < 3 * stills; ++i) marks.push_back({{148. + i % 6 * 248, 560. + i / 6 * 260}, 230});
  return marks;
}

/// Stops body and face at a time of the animation that they have just begun.
void freeze(app::SpineMonster& dancer, double milliseconds) {
  const auto hold = [=](app::SpineAnimation* spine) {
    if (!spine) return;
    spine->updateNow(milliseconds);
    spine->pause();
  };
  hold(&dancer.spine());
  if (dancer.face()) dancer.face()->members()->eachMember([&](app::CharacterPart& part) { hold(part.spine()); });
}

int wrapped(int index, size_t count) { return (index % int(count) + int(count)) % int(count); }

std::vector<app::CharacterSource> allCharacters() {
  std::vector<app::CharacterSource> sources;
  for (const app::Work& work : app::Works::newestFirst()) sources.push_back(work.source());
  for (const auto& course : app::allCourses())
    if (!course.isFree()) sources.push_back(course.source());
  return sources;
}

void cover(engine::Shape& shape, const char* paper, engine::Color tint = {}) {
  app::setMaterial(shape, app::DrawConfig::getTexturePath(paper), shape.contentBounds());
  shape.setColor(tint);
}

/// Adds a wall, a wooden floor, and a frilled curtain along the top.
void addTheatre(engine::Group& view) {
  const auto& screen = lib::app().screen;
  const auto addBand = [&](double top, double bottom) {
    return view.add<engine::Rectangle>(screen.cx, (top + bottom) / 2, screen.rw, bottom - top);
  };
  lib::addFullScreenBackground(view, "assets/psd/loading/images/bg.jpg");
  cover(*addBand(1000, screen.b + 200), "large/902");
  addBand(1000, screen.b + 200)->setColor({1, 0.93, 0.8, 0.4});
  addBand(1000, 1012)->setColor({0.3, 0.15, 0.05, 0.15});
  cover(*addBand(950, 1000), "large/1060");
  for (const bool front : {false, true})
    for (double x = screen.l - front * 96; x < screen.r + 192; x += 192) {
      const double y = screen.t + (front ? 170 : 230);
      view.add<engine::Circle>(x + 3, y + 8, 110)->setColor({0, 0, 0, 0.15});
      cover(*view.add<engine::Circle>(x, y, 110), front ? "large/2" : "large/1");
    }
  cover(*addBand(screen.t - 200, screen.t + 200), "large/2");
}

}  // namespace

void StageScene::create(const std::any& parameters) {
  const auto& screen = lib::app().screen;
  sources_ = allCharacters();
  for (const char* name : {"roles1/template", "roles1/play"}) {
    const auto moves = app::SkeletonFile::load(name);
    for (const auto& animation : moves->data->animations) animations_.push_back(animation->name);
  }
  const auto* move = std::any_cast<std::string>(&parameters);
  const std::string first = move && !move->empty() ? *move : "home1";
  if (std::ranges::count(animations_, first) == 0) {
    std::string all;
    for (const std::string& name : animations_) all += " " + name;
    throw engine::Error("There is no move \"" + first + "\". These exist:" + all);
  }
  animation_ = int(std::ranges::find(animations_, first) - animations_.begin());

  addTheatre(view());
  floor_ = view().add<engine::Group>();
  finger_ = view().add<engine::Group>();
  view().listen<engine::TouchEvent>([this](auto& touch) { return followFinger(touch); });
  title_ = view().add<engine::Text>("", screen.cx, screen.t + 125, engine::Font::app, 100);

  const std::string back = "assets/images/scene/common/back.png", next = "assets/images/scene/common/next.png";
  addButton("previous-animation", back, {screen.cx - 450, screen.t + 125}, [this] { chooseAnimation(-1); });
  addButton("next-animation", next, {screen.cx + 450, screen.t + 125}, [this] { chooseAnimation(1); });
  addButton("previous-characters", back, {screen.cx - 300, screen.b - 130}, [this] { showCharacters(-1); });
  addButton("next-characters", next, {screen.cx + 300, screen.b - 130}, [this] { showCharacters(1); });
  addButton("one-or-five", "assets/psd/game_buttons/images/add.png", {screen.cx, screen.b - 130}, [this] {
    five_ = !five_;
    showCharacters(0);
  });
  addButton("strip", "assets/psd/gallery/images/btn-camera1.png", {screen.r - 130, screen.b - 130}, [this] {
    strip_ = !strip_;
    showCharacters(0);
  });
  showCharacters(0);
}

void StageScene::destroy() {
  dancers_.clear();
  animations_.clear();
  floor_ = nullptr;
  finger_ = nullptr;
  title_ = nullptr;
}

void StageScene::addButton(const std::string& name, const std::string& image, Point place, std::function<void()> act) {
  const auto button = lib::ui::newButton({.image = image, .onEvent = [act](lib::ButtonEvent event) {
                                            if (event.phase == lib::ButtonPhase::release) act();
                                          }});
  button->name = name;
  button->setPosition(place);
  view().insert(button);
}

void StageScene::showCharacters(int step) {
  floor_->clear();
  dancers_.clear();
  first_ = wrapped(first_ + step * (strip_ ? 3 : five_ ? 5 : 1), sources_.size());
  for (const Mark& mark : strip_ ? filmStrip() : five_ ? chorus : solo) {
    const int next = first_ + int(dancers_.size()) / (strip_ ? stills : 1);
    const auto document = app::CharacterDocument::load(sources_[wrapped(next, sources_.size())]);
    const auto shadow = floor_->add<engine::Circle>(mark.feet.x, mark.feet.y - 10, mark.height * 0.24);
    shadow->setYScale(0.18);
    shadow->setColor({0.4, 0.22, 0.1, 0.16});
    const auto dancer =
        floor_->add<app::SpineMonster>(document.value_or(app::CharacterDocument{}),
                                       app::PartOptions{.noCanvas = true, .noColor = true, .useThumb = five_});
    app::learnMoves(*dancer);
    const double height = dancer->initRect().height, scale = mark.height / std::max(height, 900.0);
    dancer->name = "dancer" + std::to_string(dancers_.size() + 1);
    dancer->setScale(scale);
    dancer->setPosition(mark.feet - Point{0, height * scale / 2});
    dancers_.push_back(dancer);
  }
  perform();
}

void StageScene::chooseAnimation(int step) {
  animation_ = wrapped(animation_ + step, animations_.size());
  if (strip_)
    showCharacters(0);  // frozen characters can't be started again
  else
    perform();
}

void StageScene::perform() {
  title_->name = animations_[animation_];
  title_->setText(title_->name);
  bool leads = true;  // the first one that can dance begins the next round for all
  for (const auto& dancer : dancers_) {
    app::AnimationOptions options;
    if (dancer->canPlay() && std::exchange(leads, false)) options.onComplete = [this] { perform(); };
    dancer->playAction(title_->name, options);
  }
  if (!strip_) return;
  for (size_t i = 0; i < dancers_.size(); ++i) {
    const double length = dancers_[i]->spine().duration(title_->name);
    freeze(*dancers_[i], length * (i % stills + 1) / (stills + 1));
  }
}

void StageScene::answer(Point finger) {
  constexpr const char* answers[] = {"blink", "greeting", "scare"};
  const auto touched = std::ranges::find_if(
      dancers_, [&](const auto& dancer) { return !strip_ && dancer->contentBounds().contains(finger); });
  if (touched == dancers_.end()) return;
  (*touched)->playAction(answers[answers_++ % std::size(answers)], {.onComplete = [this] { perform(); }});
}

bool StageScene::followFinger(const engine::TouchEvent& touch) {
  const bool down = touch.phase == engine::TouchPhase::began || touch.phase == engine::TouchPhase::moved;
  if (down) engine::run().touches->setFocus(view(), touch.id);
  finger_->setPosition(touch.x, touch.y);
  if (touch.phase == engine::TouchPhase::began) answer(touch.point());
  for (const auto& dancer : dancers_)
    if (dancer->face()) dancer->face()->stareAt(down ? finger_.get() : nullptr);
  return true;
}

}  // namespace scenes
