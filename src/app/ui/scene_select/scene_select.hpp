#pragma once
// The course list: pages of cards, each with a character to build. The first card starts a free build; it is locked
// until the child has finished one.

#include "app/lib/scene_helper.hpp"
#include "app/model/course.hpp"
#include "app/ui/components/thumbnails.hpp"
#include "lib/ui/ui.hpp"
#include "lib/ui/views/pager_slide_view.hpp"

namespace app {

/// It opens on the page where it was left, whatever its parameters say.
class SceneSelect : public MyScene {
  void onCreate() override;
  void onHide() override;
  void onDestroy() override;

  void addGrid();
  void addDots();
  void addButtons();
  std::shared_ptr<lib::ImageButton> newCard(int cellId);
  void addPicture(lib::ImageButton& card, const Course&);
  void addFreeBuildIcon(lib::ImageButton& card);

  void openEditor(engine::DisplayObject& tapped, const SceneData&);
  void leave(engine::DisplayObject& tapped, const SceneInfo&);

  struct Visit {
    std::vector<Course> courses = allCourses();
    bool mayBuildFreely = false;
    Thumbnails thumbnails;
    std::shared_ptr<lib::PagerSlideView> grid;
  };
  PerVisit<Visit> visit_{*this};
};

}  // namespace app
