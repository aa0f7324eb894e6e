#pragma once
// A set of tabs, of which one is current. The first choice is made as the component is added, and calls the callbacks
// too.
//
//   Component::add<TapControl>(*row, {.onTriggered = [this](TabChoice choice) { open(choice.tab); }});

#include <vector>

#include "lib/core/callback.hpp"
#include "lib/touch/component.hpp"

namespace lib {

struct TabChoice {
  engine::DisplayObject& tab;
  engine::DisplayObject* previousTab;  // null at the first choice
  bool byCode;                         // false if a finger has chosen
};

class TapControl : public Component {
 public:
  static constexpr std::string_view name = "tab_control";
  struct Options {
    std::vector<std::shared_ptr<engine::DisplayObject>> tabs = {};  // by default the target's children
    engine::DisplayObject* currentTab = nullptr;                    // by default the first tab
    engine::TouchPhase triggerPhase = engine::TouchPhase::began;
    Callback<TabChoice> onTriggered = {};    // called with the tab that is chosen
    Callback<TabChoice> otherTabsCall = {};  // then called with each of the others
    bool swallowsChoice = false;             // if set, the touch that chooses a tab does not reach what lies below
  };
  TapControl(engine::DisplayObject& target, Options);

  /// Chooses a tab. Choosing the current one does nothing.
  void selectTab(engine::DisplayObject& tab) { choose(tab, true); }
  engine::DisplayObject& getCurrentTab() const { return *current_; }
  /// Returns the current tab if there has been no other.
  engine::DisplayObject& getPreviousTab() const { return previous_ ? *previous_ : *current_; }

  void enable() override;
  void disable() override { tabListening_.clear(); }
  /// Swallows the touches on the current tab.
  bool touch(engine::TouchEvent&) override;

 private:
  void choose(engine::DisplayObject& tab, bool byCode);

  Options options_;
  std::shared_ptr<engine::DisplayObject> current_, previous_;
  std::vector<engine::ScopedSubscription> tabListening_;
};

}  // namespace lib
