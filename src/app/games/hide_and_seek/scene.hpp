#pragma once
// The house of hide-and-seek, built from its layout: five windows, a door, and the pattern of the wanted posters.

#include <vector>

#include "app/games/hide_and_seek/shelter.hpp"
#include "app/layout/psd_ui_manager.hpp"

namespace app::hide_and_seek {

class Scene {
 public:
  Scene(lib::Context&, engine::Group& parent);

  /// Returns the windows 1 to 5, and then the door.
  std::vector<Shelter>& getShelters() { return shelters_; }
  /// Returns a new, visible poster on top of `parent`, at its place in the layout and with its origin in its middle.
  /// Its child "role" is the place for the picture.
  std::shared_ptr<LayoutNode> createWanted(engine::Group& parent) const;

 private:
  void addWindow(lib::Context&, const std::string& number);
  void addDoor(lib::Context&);
  /// Lets the group show only inside the opening, by the mask picture that is named after it.
  void groupMask(engine::Group&, const engine::DisplayObject& opening) const;

  PsdUiManager sceneUI_;
  std::vector<Shelter> shelters_;
};

}  // namespace app::hide_and_seek
