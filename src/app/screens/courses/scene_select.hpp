#pragma once
// The course list: pages of cards, each with a character to build. The first card starts a free build; it is locked
// until the child has finished a build.

#include "app/screens/card_list.hpp"
#include "app/screens/overlays.hpp"
#include "app/works/course.hpp"

namespace app {

class SceneSelect : public CardListScene {
  void onCreate() override;
  void addPager(engine::Point place) override;
  std::shared_ptr<lib::ImageButton> newCard(int cellId) override;

  void addPicture(lib::ImageButton& card, const Course&);
  void addFreeBuildIcon(lib::ImageButton& card);
  void openEditor(engine::DisplayObject& tapped, const SceneData&);

  struct Visit {
    std::vector<Course> courses = allCourses();
    bool mayBuildFreely = false;
    NoSnow noSnow;
  };
  PerVisit<Visit> visit_{*this};
};

}  // namespace app
