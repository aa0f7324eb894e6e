#pragma once
// The moonlit village in which five characters dance: the first screen, and the one that all others return to.

#include "app/controls/widget_helper.hpp"
#include "app/layout/psd_ui_manager.hpp"
#include "app/screens/home/home_dancers.hpp"
#include "app/screens/my_scene.hpp"
#include "server/module.hpp"

namespace app {

class SceneHome : public MyScene {
  void onCreate() override;

  void addButton(const std::string& path, std::function<void(engine::DisplayObject&)> onRelease);
  void addWayTo(const std::string& path, const SceneInfo&);
  void addGalleryButtons(bool hasWorks);
  void addCornerButtons();
  void addTestModeSwitch();

  void open();
  void letMoonBreathe();
  void hideTrigger();
  void openOnlineGallery();
  void switchMusic(bool on);
  void showMusicButton();

  /// What lives for one visit.
  struct Visit {
    Visit(SceneHome&, const std::vector<CharacterSource>& works);
    ~Visit();

    PsdUiManager ui;
    HomeDancers dancers;
    server::NetworkModule network;
    std::vector<std::string> preloadList;  // the gate's pictures, so that it pops up at once
    WidgetHelper::HiddenTrigger triggerMgr;
    std::shared_ptr<engine::DisplayObject> hiddenDetect;
  };
  PerVisit<Visit> visit_{*this};
};

}  // namespace app
