#pragma once
// The gallery: the child's works on pages of cards, the newest first. A tap on a card offers to edit the work or to
// play with it. Two switches give every card a small button instead, which deletes the work or takes its photo.

#include "app/lib/scene_helper.hpp"
#include "app/model/works.hpp"
#include "app/ui/components/thumbnails.hpp"
#include "lib/media/sound_set.hpp"
#include "lib/ui/switch_button.hpp"
#include "lib/ui/views/pager_slide_view.hpp"

namespace app {

/// It opens on the page where it was left, whatever its parameters say.
class SceneGallery : public MyScene {
  enum class Mode { normal, deleting, photo };

  void onCreate() override;
  void onHide() override;

  void addGrid();
  void addPageNumber();
  void addButtons();
  std::shared_ptr<lib::SwitchButton> addSwitch(const char* name, const char* imageFile, Mode);
  void setMode(Mode);

  std::shared_ptr<lib::ImageButton> newCard(int cellId);
  void addModeButton(lib::ImageButton& card, const Work&);

  void open(const Work&, const engine::DisplayObject& card);
  void deleteWork(const Work&);
  void closeGap(int cellId);
  void finishDeletion();
  void leave(engine::DisplayObject& backButton);

  struct Visit {
    std::vector<Work> works;  // the newest first: cell i shows works[i - 1]
    Mode mode = Mode::normal;
    /// From a deletion until the grid is rebuilt, cells and works do not match, and no card answers.
    bool closingGap = false;
    lib::SoundSet sounds{"gallery"};
    Thumbnails thumbnails;
    std::shared_ptr<lib::PagerSlideView> grid;
    std::shared_ptr<lib::SwitchButton> photoSwitch, deleteSwitch;
  };
  PerVisit<Visit> visit_{*this};
};

}  // namespace app
