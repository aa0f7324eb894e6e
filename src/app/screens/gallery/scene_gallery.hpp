#pragma once
// The gallery: the child's works on pages of cards, the newest first. A tap on a card offers to edit the work or to
// play with it. Two switches give every card a small button instead, which deletes the work or takes its photo.

#include "app/screens/card_list.hpp"
#include "app/works/works.hpp"
#include "lib/controls/switch_button.hpp"
#include "lib/sound/sound_set.hpp"

namespace app {

class SceneGallery : public CardListScene {
  enum class Mode { normal, deleting, photo };

  void onCreate() override;
  void addPager(engine::Point place) override;
  std::shared_ptr<lib::ImageButton> newCard(int cellId) override;

  std::shared_ptr<lib::SwitchButton> addSwitch(const char* name, const char* imageFile, int place, Mode);
  void setMode(Mode);
  void addCornerButton(lib::ImageButton& card, const char* name, const char* imageFile, lib::Callback<> onRelease);
  bool isPageDragged() const;

  void deleteWork(const Work&);
  void closeGap(int cellId);
  void finishDeletion();

  struct Visit {
    std::vector<Work> works = Works::newestFirst();  // cell i shows works[i - 1]
    Mode mode = Mode::normal;
    /// From a deletion until the grid is rebuilt, cells and works do not match, and no card answers.
    bool closingGap = false;
    /// When a small button last worked, or other ones came under the fingers, on the frame clock. A hand that has
    /// drummed since before then doesn't mean what lies under it now.
    double changedAt = 0;
    lib::SoundSet sounds{"gallery"};
    std::shared_ptr<lib::SwitchButton> photoSwitch, deleteSwitch;
  };
  PerVisit<Visit> visit_{*this};
};

}  // namespace app
