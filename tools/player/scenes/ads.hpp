#pragma once
// Shows the banner of each house ad in turn. A tap on one opens its picture, and once that is closed the next one
// comes.

#include "app/layout/psd_ui_manager.hpp"
#include "app/screens/loading.hpp"
#include "app/screens/my_scene.hpp"
#include "config/ads.hpp"
#include "engine/run.hpp"

namespace scenes {

class AdsScene : public app::MyScene {
  void onCreate() override {
    const app::PsdUiManager ui(*this, view(), "ads", true);
    ui.registerButtonAction("back", [] { app::Loading::leaveFor(app::SceneInfo::home()); });
    app::Loading::destroy();
    showNext();
    timerMgr.setInterval(300, [this] { showNext(); });
  }

  void showNext() {
    if (view().find("ad_banner") || engine::run().stage->find("ad")) return;
    const app::AdSettings settings = config::adSettings();
    app::Ads::addBanner(view(), settings.advertisements[next_], settings.baseImageDir);
    next_ = (next_ + 1) % settings.advertisements.size();
  }

  size_t next_ = 0;
};

}  // namespace scenes
