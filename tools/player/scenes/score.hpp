#pragma once

#include "app/character/combination_object.hpp"
#include "app/screens/editor/course_score.hpp"
#include "app/screens/my_scene.hpp"

namespace scenes {

struct ScoreParams {
  app::CharacterSource model, build;
};

/// For whoever draws a course: its model beside a build, with the score that the editor gives, an older and stricter
/// one, and the parts that are missing or too many.
class ScoreScene : public app::SceneWith<ScoreParams> {
  void onCreate() override;

  std::shared_ptr<app::CombinationObject> addCharacter(const app::CharacterSource&);
  /// Moves a measured character onto a card.
  void putOnCard(app::CombinationObject&, double x, const std::string& title);
  void addScore(const std::string& title, double score, int stars, double y);
  void addList(const std::string& title, const std::vector<std::string>& names, double x);
};

}  // namespace scenes
