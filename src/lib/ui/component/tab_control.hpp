#pragma once
// Tabs, of which one is current. The first choice is made, and told, as the component is added.
//
//   Component::add<TapControl>(*row, {.onTriggered = [this](TabChoice choice) { open(choice.tab); }});

#include <vector>

#include "lib/system/callback.hpp"
#include "lib/ui/component.hpp"

namespace lib {

struct TabChoice {
  engine::DisplayObject& tab;
  engine::DisplayObject* previousTab;  // none at the first choice
  bool byCode;                         // not by a finger
};

class TapControl : public Component {
 public:
  static constexpr std::string_view name = "tab_control";
  struct Options {
    std::vector<std::shared_ptr<engine::DisplayObject>> tabs = {};  // none: the target's children
    engine::DisplayObject* currentTab = nullptr;                    // none: the first
    engine::TouchPhase triggerPhase = engine::TouchPhase::began;
    Callback<TabChoice> onTriggered = {};
    Callback<TabChoice> otherTabsCall = {};  // then, for each of the others
  };
  TapControl(engine::DisplayObject& target, Options);

  /// The current tab is not chosen again.
  void selectTab(engine::DisplayObject& tab) { choose(tab, true); }
  engine::DisplayObject& getCurrentTab() const { return *current_; }
  engine::DisplayObject& getPreviousTab() const { return previous_ ? *previous_ : *current_; }

  void enable() override;
  void disable() override { tabListening_.clear(); }
  /// Only touches on the current tab are used up.
  bool touch(engine::TouchEvent&) override;

 private:
  void choose(engine::DisplayObject& tab, bool byCode);

  Options options_;
  std::shared_ptr<engine::DisplayObject> current_, previous_;
  std::vector<engine::ScopedSubscription> tabListening_;
};

}  // namespace lib
