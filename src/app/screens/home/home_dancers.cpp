#include "app/screens/home/home_dancers.hpp"

#include <array>

#include "app/character/draw_config.hpp"
#include "app/works/course.hpp"
#include "engine/run.hpp"
#include "lib/app.hpp"
#include "lib/core/random.hpp"
#include "lib/graphics/images.hpp"
#include "lib/sound/sound_manager.hpp"

namespace app {
namespace {

constexpr size_t mostDancingWorks = 3;
/// The size is in content units. A larger dancer would hide its neighbours or the moon.
constexpr engine::Size largestDancer{480, 760};
constexpr std::array danceList{"home1", "home2"};

/// Returns the speed, a little below or above 1, at which a dance of so many ms ends on a beat of the home music.
double speedToBeat(double length) {
  constexpr double beat = 500, mostChange = 0.03;  // the music has 120 beats a minute
  const auto heard = engine::run().audio->position(lib::SoundManager::musicChannel);
  if (!heard) return 1;
  const double end = std::round((*heard + length) / beat) * beat;
  return std::clamp(length / (end - *heard), 1 - mostChange, 1 + mostChange);
}

/// Puts a dancer into a place of the layout, with its feet on the lower edge.
void stand(const std::shared_ptr<SpineMonster>& dancer, engine::Group& place) {
  const LayoutElement& info = infoOf(place);
  // Characters are larger on tall screens, but the pond is no wider there.
  const double usualScale = info.setting.number("prop", 1) / drawConfig().roleScale;
  const double scale = dancer->scaleToFit(largestDancer, usualScale);
  dancer->setScale(scale);
  dancer->setY((info.height - scale * dancer->initRect().height) / 2);
  // The shadow stays on the ice when the dancer jumps.
  const auto shadow = lib::app().images->newImageRect(place, "assets/images/scene/home/ice_shadow.png");
  shadow->setScale(0.6 * scale * dancer->initRect().width / shadow->width());
  shadow->setY(info.height / 2);
  place.insert(dancer);
}

}  // namespace

HomeDancers::HomeDancers(const LayoutNode& layout, std::vector<CharacterSource> works) {
  std::array places{"thumb1", "thumb2", "thumb3", "thumb4", "thumb5"};
  std::ranges::shuffle(places, engine::run().random);
  std::ranges::shuffle(works, engine::run().random);
  works.resize(std::min(works.size(), mostDancingWorks));
  // Together they may cost no more than one work. Samples are cheap, and always fit into a budget of their own.
  CharacterBudget ofWorks, ofSamples;
  for (const auto& work : works) invite(work, ofWorks);
  for (const auto& sample : randomCourses(places.size() - monsters_.size())) invite(sample, ofSamples);
  for (size_t i = 0; i < monsters_.size(); ++i) stand(monsters_[i], *layout.getChild<engine::Group>(places[i]));
}

HomeDancers::~HomeDancers() {
  for (const auto& monster : monsters_) monster->remove();
}

void HomeDancers::invite(const CharacterSource& source, CharacterBudget& budget) {
  engine::protect([&] {  // no work, however odd, may keep the child from the home screen
    const auto document = CharacterDocument::load(source);
    if (!document || !budget.takeWhole(document->budget)) return;
    const auto monster = std::make_shared<SpineMonster>(*document);
    monster->name = source.folder;
    if (monster->canPlay())
      monsters_.push_back(monster);
    else
      monster->remove();
  });
}

void HomeDancers::randomPlay() {
  if (monsters_.empty()) return;
  const char* dance = danceList[lib::randomInt(0, danceList.size() - 1)];
  const double speed = speedToBeat(monsters_.back()->spine().duration(dance));
  for (const auto& monster : monsters_) {
    // The one that moves last in a frame leads, so that nobody is a frame ahead in the next dance.
    AnimationOptions options{.timeScale = speed};
    if (monster == monsters_.back()) options.onComplete = [this] { randomPlay(); };
    monster->playAnim(dance, std::move(options));
  }
}

}  // namespace app
