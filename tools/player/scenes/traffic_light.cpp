/*
 * Runs a traffic light whose three lamps, walking duck and sliding path all follow one state
 * machine. Touches of the lamps and of the button change no picture themselves: they fire events,
 * and the machine answers an accepted one by calling log() and then show(), which redraws
 * everything from the current state. Red and green are never neighbours, so each way between them
 * leads through yellow. The lamps, duck and path must exist before the first event is fired,
 * because show() uses them without a check.
 */
#include "traffic_light.hpp"

#include <array>
#include <cmath>

#include "app/character/draw_config.hpp"
#include "app/character/spine_animation.hpp"
#include "app/games/endless_moving.hpp"
#include "app/painting/material.hpp"
#include "app/screens/loading.hpp"
#include "lib/app.hpp"
#include "lib/controls/image_button.hpp"
#include "lib/graphics/debug_marks.hpp"
#include "lib/graphics/display_ext.hpp"
#include "lib/graphics/images.hpp"
#include "lib/logic/state_machine.hpp"
#include "lib/touch/tap.hpp"

namespace scenes {

// Its callbacks capture this, so an instance has to stay at one address for as long as the
// machine, the lamps, the button or a timer may call back.
class TrafficLight {
 public:
  TrafficLight(lib::Context& owner, engine::Group& view);

 private:
  // The order matters: the values index lamps_, the colours in show() and the names in log(), so a
  // new state needs an entry in each.
  enum class State { green, yellow, red };
  // The order has to match the list of names in log().
  enum class Event { warn, panic, calm, clear };
  using Machine = lib::StateMachine<State, Event>;

  std::shared_ptr<engine::Image> addPicture(const std::string& name, double y);
  /// Adds a button on a yellow plate, which stops the duck or lets it go. The log tells where its pieces lie, also once
  /// the plate is among them.
  void addButton();
  /// Fires the event that leads to a state, if there is one now.
  void ask(State);
  void log(const Machine::Transition&) const;
  /// Lights the lamp of the present state, and lets the duck walk, slow down or wait.
  void show();

  lib::Context& owner_;
  engine::Group& view_;
  Machine machine_;
  std::array<std::shared_ptr<engine::Image>, 3> lamps_;  // by state
  std::shared_ptr<app::SpineAnimation> duck_;
  std::shared_ptr<app::EndlessMoving> path_;
};

TrafficLight::TrafficLight(lib::Context& owner, engine::Group& view)
    : owner_(owner),
      view_(view),
      machine_(State::green,
               {{Event::warn, {State::green}, State::yellow},
                {Event::panic, {State::yellow}, State::red},
                {Event::calm, {State::red}, State::yellow},
                {Event::clear, {State::yellow}, State::green}},
               {.after = [this](const Machine::Transition& change) {
                 log(change);
                 show();
               }}) {
  const auto& screen = lib::app().screen;
  lib::addFullScreenBackground(view, "assets/images/scene/game/sky.jpg")->setColor({0.63, 0.7, 0.94});
  path_ = view.add<app::EndlessMoving>(owner, "assets/images/scene/game/snow_path.png",
                                       app::EndlessMoving::Options{.dir = -1});
  path_->setPosition(screen.cx, screen.b - 323);
  duck_ = view.add<app::SpineAnimation>("duck/duck");
  duck_->setPosition(screen.cx, screen.b - 398);
  duck_->mixAll(150);
  addPicture("traffic_light", 480);
  for (const auto& [state, name, y] :
       {std::tuple{State::red, "red", 290.}, {State::yellow, "yellow", 530.}, {State::green, "green", 770.}}) {
    // The list runs from top to bottom of the light, while the slot comes from the state, so red
    // is drawn first yet lands in lamps_[2].
    auto& lamp = lamps_[size_t(state)] = addPicture("traffic_lamp", y);
    lamp->name = name;
    lib::Component::add<lib::Tap>(*lamp, {.onTapEnded = [this, &owner, state](auto&) {
      owner.sndMgr->tap();
      ask(state);
    }});
  }
  addButton();
  // The machine starts in green without a transition, so show() has not run yet. Going to yellow
  // and back to green runs it, which tints the lamps and starts the duck and the path.
  machine_.fire(Event::warn);
  machine_.fire(Event::clear);
}

std::shared_ptr<engine::Image> TrafficLight::addPicture(const std::string& name, double y) {
  const auto& screen = lib::app().screen;
  auto picture = lib::app().images->newImageRect(view_, "assets/images/scene/game/" + name + ".png");
  picture->setPosition(screen.cx, screen.t + y);
  return picture;
}

void TrafficLight::addButton() {
  const std::string folder = "assets/images/scene/common/";
  const auto press = [this](lib::ButtonEvent event) {
    if (event.phase == lib::ButtonPhase::press) return owner_.sndMgr->tap();
    lib::app().log.debug("Button was pressed and released");
    // Kept by value for the timer, as the state will have changed by then. From green the press
    // gives yellow, then red; from red it gives yellow, then green. From yellow calm is refused,
    // and the later clear leads to green.
    const bool stops = machine_.current() == State::green;
    machine_.fire(stops ? Event::warn : Event::calm);
    // A lamp touched during the wait may move the machine first. The late event is then simply
    // refused if it does not fit: back in green, panic changes nothing.
    owner_.timerMgr.setTimeout(900, [this, stops] { machine_.fire(stops ? Event::panic : Event::clear); });
  };
  const auto button = lib::ui::newGroupButton(
      {.defaultList = {{folder + "next.png"}}, .overList = {{folder + "next_hover.png"}}, .onEvent = press});
  button->name = "button";
  button->setPosition(lib::app().screen.cx, lib::app().screen.b - 180);
  view_.insert(button);

  const auto measure = [&] {
    for (const auto& piece : button->children()) {
      const engine::Point at = piece->toContent({});
      lib::app().log.debug(std::string(piece->kind()) + " at " + std::to_string(std::lround(at.x)) + ", " +
                           std::to_string(std::lround(at.y)));
    }
  };
  measure();
  button->over->setScale(0.95);
  const auto plate = button->add<engine::Rectangle>(0, 0, 260, 260);
  app::setMaterial(*plate, app::DrawConfig::getTexturePath("large/1"), plate->contentBounds());
  plate->toBack();
  const auto shadow = lib::newSmoothRect(4, 8, 266, 266);
  shadow->setColor({0.1, 0.1, 0.3, 0.3});
  button->insert(shadow);
  // Sent to the back after the plate, so the shadow ends up beneath it.
  shadow->toBack();
  lib::centerDisplay(*plate);
  measure();
}

void TrafficLight::ask(State wanted) {
  // A lamp two steps away does nothing: clear is accepted in yellow alone, so a touch of green
  // during red is refused.
  if (wanted == State::green) machine_.fire(Event::clear);
  if (wanted == State::red) machine_.fire(Event::panic);
  // Yellow can be reached from both sides: warn works from green, and calm is tried when warn was
  // refused, as in red.
  if (wanted == State::yellow && !machine_.fire(Event::warn)) machine_.fire(Event::calm);
}

void TrafficLight::log(const Machine::Transition& change) const {
  constexpr std::array events{"warn", "panic", "calm", "clear"};
  constexpr std::array states{"green", "yellow", "red"};
  lib::app().log.debug(std::string(events[size_t(change.event)]) + ": " + states[size_t(change.from)] + " to " +
                       states[size_t(change.to)]);
}

void TrafficLight::show() {
  constexpr std::array<engine::Color, 3> shining{{{0.44, 0.8, 0.3}, {0.98, 0.76, 0.24}, {0.93, 0.3, 0.2}}};
  const State state = machine_.current();
  for (size_t i = 0; i < lamps_.size(); ++i) {
    const float light = i == size_t(state) ? 1 : 0.35f;
    lamps_[i]->setColor({shining[i].r * light, shining[i].g * light, shining[i].b * light});
  }
  // Duck and ground slow down together: in yellow the walk plays at 0.5 and the path moves at 3
  // instead of 6, so the feet keep pace with the ground.
  const bool slow = state == State::yellow;
  duck_->play(0, state == State::red ? "stand" : "walk", {.loop = true, .timeScale = slow ? 0.5 : 1});
  path_->speed = state == State::red ? 0 : slow ? 3 : 6;
}

void TrafficLightScene::onCreate() {
  light_.emplace(*this, view());
  app::Loading::destroy();
}

}  // namespace scenes
