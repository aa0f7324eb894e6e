#pragma once
// The manual of the toolkit: every control on a card that tells its name, to be seen and touched.

#include "app/screens/base_scene.hpp"

namespace scenes {

class ToolkitPagesScene : public app::BaseScene {
 public:
  /// Builds what a card shows, around the origin of a window of 630 by 400 units.
  struct Station {
    std::string name;  // as in the code
    std::function<void(lib::Context&, engine::Group& window)> build;
  };
  struct Board {
    std::string title;
    std::vector<Station> stations;
  };

 private:
  void onCreate() override;
  void showBoard(int number);

  std::weak_ptr<engine::Group> board_;
  int shown_ = 0;  // from 0; the scene opens where it was left
};

}  // namespace scenes
