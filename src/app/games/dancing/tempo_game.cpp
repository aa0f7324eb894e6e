#include "app/games/dancing/tempo_game.hpp"

#include <algorithm>

#include "lib/app.hpp"
#include "lib/core/random.hpp"

namespace app::dancing {
namespace {

constexpr TargetPlace targetPlaces[] = {
    {lib::Gesture::up, {318, 744}, "#92b95f"},          {lib::Gesture::down, {318, 1221}, "#82ceeb"},
    {lib::Gesture::left, {172, 981}, "#009edd"},        {lib::Gesture::right, {1410, 981}, "#6579c4"},
    {lib::Gesture::leftDown, {172, 1221}, "#ea5c78"},   {lib::Gesture::leftUp, {172, 744}, "#db4529"},
    {lib::Gesture::rightDown, {1410, 1221}, "#aa3c15"}, {lib::Gesture::rightUp, {1410, 744}, "#8b5f44"},
    {lib::Gesture::CCW, {318, 981}, "#c3a2c7"},         {lib::Gesture::CW, {1202, 981}, "#34bf93"},
    {lib::Gesture::up, {1202, 744}, "#92b95f"},         {lib::Gesture::down, {1202, 1221}, "#82ceeb"},
};

}  // namespace

TempoGame::TempoGame(const GameSetup& setup) : DanceGame(setup, lib::app().shared<Songs>(), Transition::cut) {}

void TempoGame::onCreate() {
  DanceGame::onCreate();
  glowGroup_ = mainGroup->add<engine::Group>();
  tipsGroup_ = mainGroup->add<engine::Group>();
  tipsGroup_->name = "tipsGroup";
}

void TempoGame::onFrame(double delta) {
  std::erase_if(targets_, [](const auto& target) { return target->removed(); });
  DanceGame::onFrame(delta);
  for (const auto& target : targets_) target->update(songTime());
}

void TempoGame::onBeat(const Beat& beat) {
  // No target comes while the song is still fading in.
  const TargetPlace* place = songTime() > musicFadeInTime ? randomFreePlace() : nullptr;
  if (!place) return;
  const auto target = tipsGroup_->add<BeatTarget>(context, pictures_, *place, beat.time, *glowGroup_);
  target->toBack();  // neighbours overlap, and the riper one must get the tap
  target->listen<BeatTarget::Hit>([this, place](auto&) { requestMove(place->move); });
  targets_.push_back(target);
}

const TargetPlace* TempoGame::randomFreePlace() const {
  std::vector<const TargetPlace*> free;
  for (const TargetPlace& place : targetPlaces)
    if (std::ranges::none_of(targets_, [&](const auto& target) { return &target->place == &place; }))
      free.push_back(&place);
  return free.empty() ? nullptr : free[lib::randomInt(0, free.size() - 1)];
}

}  // namespace app::dancing
