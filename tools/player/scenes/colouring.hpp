#pragma once
// Paper that changes under a finger.

#include "app/character/combination_object.hpp"
#include "app/character/spine_color_object.hpp"
#include "app/screens/editor/color/color_picker.hpp"
#include "app/screens/my_scene.hpp"

namespace scenes {

/// A part of the face, chosen from a column. The pens colour it in, one surface at a touch.
class ColourPartScene : public app::MyScene {
  void onCreate() override;
  void onDestroy() override;

  void addNames();
  void show(const std::string& part);

  std::shared_ptr<engine::Group> easel_;
  std::shared_ptr<app::ColorPicker> pens_;
};

/// A friend. Each of its surfaces takes a random paper at a touch.
class PapersScene : public app::SceneWith<app::CharacterSource> {
  void onCreate() override;

  void change(app::PaperSurface&);
};

}  // namespace scenes
