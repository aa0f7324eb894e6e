#pragma once
// Pages and tools of the editor by themselves, each on the workshop's table. What they make stays there, and a round
// button opens the page again.

#include "app/character/combination_object.hpp"
#include "app/screens/editor/color/colorist.hpp"
#include "app/screens/my_scene.hpp"
#include "lib/core/callback.hpp"

namespace scenes {

struct WorkshopParams {
  std::string type = {};  // of the cover, or of the part
  app::CharacterSource character = {};
};

class WorkshopScene : public app::SceneWith<WorkshopParams> {
 protected:
  void onCreate() final;
  void onDestroy() override;

  /// Adds what the scene is about, on top of the table.
  virtual void build() = 0;
  void addButton(const std::string& name, const std::string& image, engine::Point, lib::Callback<> onRelease);
  /// Adds the character of the scene's parameters, ready to be painted.
  std::shared_ptr<app::CombinationObject> addCharacter();
};

/// The face photo. The type is that of the cover, as `FaceCover` takes it.
class PhotoScene : public WorkshopScene {
  void build() override;
};

/// The cut page. The type is the name of one, such as "hand".
class CutScene : public WorkshopScene {
  void build() override;
};

/// The colour page.
class ColourScene : public WorkshopScene {
  void build() override;
};

/// A riddle: the soft shadow of an eye. After a moment its owner appears, and the colour page opens.
class PickerScene : public WorkshopScene {
  void build() override;
};

/// The pickers that lie along the bottom edge, with a character.
class RowsScene : public WorkshopScene {
  void build() override;

  app::PerVisit<app::Colorist> colorist_{*this};
};

/// A sheet that shows the cut as a real hole. Each piece that falls out can be moved, turned and sized.
class CutCanvasScene : public WorkshopScene {
  void build() override;
  void addSheet(engine::Group& sheets, engine::Group& pieces, size_t paper);
};

}  // namespace scenes
