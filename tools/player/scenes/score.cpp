/*
 * Compares a model with a build on one screen. onCreate() loads both characters, collects their
 * information under the current and the older rules, and only then puts them on cards, since that
 * zooms and moves them. The collected parts feed both the scores and the two lists of differences.
 */
#include "score.hpp"

#include <cmath>

#include "app/character/draw_config.hpp"
#include "app/screens/loading.hpp"
#include "app/screens/result/game_entry_card.hpp"
#include "engine/display/text.hpp"
#include "lib/app.hpp"
#include "lib/graphics/display_ext.hpp"
#include "lib/graphics/images.hpp"
#include "wall.hpp"

namespace scenes {
namespace {

constexpr engine::Color ink{0.23f, 0.16f, 0.15f};

/// Returns the names of the parts of which `all` has more than `some`.
std::vector<std::string> surplus(const app::CharacterInformation& all, const app::CharacterInformation& some) {
  // Compares counts, not places: two entries against one put the name on the list, once, however
  // large the difference. Swapping the arguments gives the opposite list, so no name can be in
  // both.
  std::vector<std::string> names;
  for (const auto& [name, entries] : all.transforms) {
    const auto others = some.transforms.find(name);
    if (others == some.transforms.end() || entries.size() > others->second.size()) names.push_back(name);
  }
  return names;
}

std::shared_ptr<engine::Text> addText(engine::Group& view, const std::string& text, engine::Point at, double size) {
  const auto label = view.add<engine::Text>(text, at.x, at.y, engine::Font::app, size);
  label->setColor(ink);
  label->name = text;
  return label;
}

}  // namespace

void ScoreScene::onCreate() {
  const auto& screen = lib::app().screen;
  addWall(view(), "large/1060");

  const auto model = addCharacter(info.model), build = addCharacter(info.build);
  const auto measure = [](const app::CombinationObject& character, const app::ScoreRules& rules) {
    return app::collectInformation(character, character.roleScale, rules);
  };
  const auto parts = measure(*model, {}), built = measure(*build, {});
  const double score = app::debugScore(parts, built);
  // The rules affect the collecting as well as the scoring, so the older score needs its own
  // measurements.
  const double older =
      app::debugScore(measure(*model, app::olderScore), measure(*build, app::olderScore), app::olderScore);

  putOnCard(*model, screen.cx - 370, "model");
  putOnCard(*build, screen.cx + 370, "build");
  addScore("the editor's score", score, app::starsForScore(score), 1290);
  // Each 20 points make a star, rounded to the nearest: 49 gives 2, and 50 gives 2.5 and so 3.
  addScore("the older score", older, static_cast<int>(std::lround(older / 20)), 1440);
  addList("missing", surplus(parts, built), screen.cx - 370);
  addList("too many", surplus(built, parts), screen.cx + 370);
  app::Loading::destroy();
}

std::shared_ptr<app::CombinationObject> ScoreScene::addCharacter(const app::CharacterSource& source) {
  const auto document = app::CharacterDocument::load(source);
  if (!document) throw std::runtime_error("there is no character in " + source.folder);
  const auto character = view().add<app::CombinationObject>(*document, app::PartOptions::playing());
  // Divides by the character's own scale to bring both to the configured one: 0.8 configured and
  // 0.4 of its own give 2.
  character->setScale(app::drawConfig().roleScale / character->roleScale);
  return character;
}

void ScoreScene::putOnCard(app::CombinationObject& character, double x, const std::string& title) {
  const auto card = view().add<engine::Rectangle>(x, 690, 680, 980);
  card->setColor({1, 0.965f, 0.9f});
  card->setStroke(8, {0.95f, 0.72f, 0.29f});
  // The card was added after the character and would cover it otherwise.
  character.toFront();
  lib::zoomObject(character, {620, 900});
  // Taken after zooming, as the way from the present place to the card's centre: from (500, 600)
  // to (800, 690) it is (300, 90).
  const engine::Point way = engine::Point{x, 690} - lib::getWorldPos(character);
  character.translate(way.x, way.y);
  addText(view(), title, {x, 130}, 56);
}

void ScoreScene::addScore(const std::string& title, double score, int stars, double y) {
  addText(view(), title, {390, y}, 56);
  // The stars are centred from 802 to 1290. A count of 0 leaves all five empty, and one above 5
  // fills them all.
  for (int star = 1; star <= 5; ++star) {
    const auto picture = lib::app().images->newImageRect(
        view(), std::string("assets/psd/show/images/star-") + (star <= stars ? "full" : "empty") + ".png");
    lib::zoomObject(*picture, {120, 120});
    picture->setPosition(680 + star * 122, y);
  }
  addText(view(), std::to_string(std::lround(score)), {1420, y}, 72);
}

void ScoreScene::addList(const std::string& title, const std::vector<std::string>& names, double x) {
  double y = 1590;
  addText(view(), names.empty() ? "none " + title : title + ":", {x, y}, 44);
  // y moves on before each name is placed, so the first stands at 1634, below the title at 1590.
  for (const std::string& name : names) addText(view(), name, {x, y += 44}, 34);
}

}  // namespace scenes
