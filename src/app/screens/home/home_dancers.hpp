#pragma once
// The five who dance on the home screen: up to three of the child's works, and samples of the courses for the rest.

#include "app/character/spine_monster.hpp"
#include "app/layout/layout_node.hpp"

namespace app {

class HomeDancers {
 public:
  /// They stand in the layout's places "thumb1" to "thumb5". A work that can't dance is passed over, and
  /// so is one that no longer fits into the budget that all works share.
  HomeDancers(const LayoutNode& layout, std::vector<CharacterSource> works);
  HomeDancers(const HomeDancers&) = delete;
  ~HomeDancers();

  /// Lets them dance one random dance after another, all in step. From the second one on they dance on the beat.
  void randomPlay();

 private:
  void invite(const CharacterSource&, CharacterBudget&);

  std::vector<std::shared_ptr<SpineMonster>> monsters_;
};

}  // namespace app
