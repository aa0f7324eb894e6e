#pragma once
// Popups that no screen opens, or that need a whole game first.

#include <functional>
#include <string>
#include <vector>

#include "app/screens/my_scene.hpp"
#include "engine/display/text.hpp"
#include "lib/controls/image_button.hpp"
#include "lib/sound/sound_set.hpp"

namespace scenes {

/// Shows an older form of the entry popup: a button for each name, six on a page. A name is that of a picture of the
/// layout "gallery_entry_select", such as "game1". A tap closes the popup and calls the function at the same place of
/// the second list, if there is one, with the name.
void createEntrySelectPage(lib::Context&, engine::Group& parent, const std::vector<std::string>& list,
                           const std::vector<std::function<void(const std::string&)>>& callBackList);

/// Shows the numbers from 1 to 49. A tap closes the popup and calls back with the number.
void createTestLevelList(lib::Context&, engine::Group& parent, const std::function<void(int)>& callbackfunc);

/// Opens these two, the popup at the end of a game, and the card of a finished build. The line at the top shows whether
/// they leave anything behind.
class PopupsScene : public app::MyScene {
  void onCreate() override;

  std::shared_ptr<engine::Text> addLine(engine::Point, double size);
  /// Adds a button with its name below it.
  std::shared_ptr<lib::ImageButton> addOpener(const std::string& name, const std::string& picture, engine::Point,
                                              const std::function<void()>& open);

  app::PerVisit<lib::SoundSet> sounds_{*this};
};

}  // namespace scenes
