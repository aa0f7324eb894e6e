#include "lib/touch/tap_control.hpp"

namespace lib {

TapControl::TapControl(engine::DisplayObject& target, Options options)
    : Component(target), options_(std::move(options)) {
  if (auto* row = dynamic_cast<engine::Group*>(&target); row && options_.tabs.empty()) options_.tabs = row->children();
  if (options_.tabs.empty()) throw engine::Error("A tab control needs a tab");
  selectTab(options_.currentTab ? *options_.currentTab : *options_.tabs.front());
}

void TapControl::enable() {
  tabListening_.clear();
  for (const auto& tab : options_.tabs) tabListening_.emplace_back(listenTo(*tab));
}

bool TapControl::touch(engine::TouchEvent& event) {
  if (event.target == current_.get()) return true;
  if (event.phase != options_.triggerPhase) return false;
  choose(*event.target, false);
  return options_.swallowsChoice;
}

void TapControl::choose(engine::DisplayObject& tab, bool byCode) {
  if (&tab == current_.get()) return;
  const auto self = weak_from_this().lock();  // null during the constructor's first choice
  previous_ = std::exchange(current_, tab.ref());
  options_.onTriggered({tab, previous_.get(), byCode});
  for (const auto& other : options_.tabs)
    if (other != current_) options_.otherTabsCall({*other, previous_.get(), byCode});
}

}  // namespace lib
