#pragma once
// Stands where a screen is not built yet: a bare wall, which leads home the way the child came.

#include "app/lib/scene_helper.hpp"

namespace app {

class SceneWayBack : public MyScene {
  void onCreate() override;
  void onShow() override;
};

}  // namespace app
