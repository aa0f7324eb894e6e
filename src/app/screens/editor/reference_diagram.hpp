#pragma once
// The card at the top left that shows the model of a course. In each step it shows only what that step is about. A tap
// enlarges it for two seconds.

#include <functional>

#include "app/character/combination_object.hpp"
#include "app/screens/editor/course_score.hpp"
#include "app/screens/editor/step.hpp"
#include "lib/context.hpp"

namespace app {

class ReferenceDiagram {
 public:
  /// Puts the card into the parent of `build`, the group in which the child's character grows.
  ReferenceDiagram(const CharacterDocument& course, const engine::Group& build);

  /// Shows what a step is about, after a short change or, without `animated`, at once.
  void prepareTo(Step, bool animated = true);
  /// Slide the card out of the screen and back.
  void hide();
  void show();
  /// Returns the score of the build as it stands now, from 0 to 100.
  double calculateScore() const;
  /// Raises the card above everything else in its parent.
  void toFront() { card_->toFront(); }
  /// Returns the model, in the size and pose in which the card shows it now.
  CombinationObject& getPicture() const { return *model_; }

 private:
  struct Pose {
    engine::Point position;
    double scale = 1;
  };
  void addModel(const CharacterDocument& course, engine::Size room);
  void addScoreText();
  void onTap();
  void moveCard();
  /// Lays the card over the character. In the last step it lies behind, or a limb dropped on it would be lost.
  void stackCard();
  // A `time` of 0 ms changes them at once.
  void showMembers(Step, double time);
  void showTorso(bool visible, double time);

  lib::Context ctx_;
  const engine::Group& build_;
  const std::shared_ptr<engine::Group> card_;
  engine::Size cardSize_;
  std::shared_ptr<CombinationObject> model_;
  CharacterInformation modelInformation_;
  PartRef head_;  // null in a model without one
  Pose headOnBody_, headAlone_;
  Step step_ = Step::face;
  bool enlarged_ = false, hidden_ = false;
  double tappedAt_ = 0;  // on the frame clock; what comes down right afterwards belongs to the same tap
  engine::TimerRef shrinking_;
};

}  // namespace app
