#pragma once
// The editor, in which a child builds one character: after a course's model, freely, or from a saved work. `CustomPage`
// is its working surface; the scene has the two ways out.

#include "app/screens/editor/custom_page.hpp"
#include "app/screens/my_scene.hpp"
#include "app/works/works.hpp"

namespace app {

class SceneDraw : public SceneWith<DrawParams> {
  struct Visit {
    explicit Visit(SceneDraw&);
    CustomPage customPage;
    const Work work;  // what the build is saved as
    enum class Save { none, pending, done, failed } save = Save::none;
    bool counted = false;
    std::optional<double> score;
    engine::ScopedSubscription systemEvents;
  };

  void onCreate() override;
  void onDestroy() override;

  void openCurtain();
  /// Closes the curtain, saves the build and shows the result. After a failed save the curtain opens again.
  void go();
  /// Leaves without saving.
  void back();
  void saveIfPending();
  [[nodiscard]] bool saveToFile();

  PerVisit<Visit> visit_{*this};
};

}  // namespace app
