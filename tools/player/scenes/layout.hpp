#pragma once

#include <string>

#include "app/screens/my_scene.hpp"

namespace scenes {

/// Shows any layout document as a screen, for whoever draws one. Its buttons can be pressed, and its placeholders,
/// which the app fills, are framed and named.
class LayoutScene : public app::SceneWith<std::string> {
  void onCreate() override;
};

}  // namespace scenes
