#pragma once
// The moonlit village in which five characters dance: the first screen, and the one that all others return to.

#include "app/lib/scene_helper.hpp"
#include "app/lib/widget_helper.hpp"
#include "app/ui/psd_ui_manager.hpp"
#include "app/ui/scene_home/home_dancers.hpp"
#include "extlib/tiva_services/network/module.hpp"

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
    tiva::NetworkModule network;
    std::vector<std::string> preloadList;  // the gate's pictures, so that it pops up at once
    WidgetHelper::HiddenTrigger triggerMgr;
    std::shared_ptr<engine::DisplayObject> hiddenDetect;
  };
  PerVisit<Visit> visit_{*this};
};

}  // namespace app
