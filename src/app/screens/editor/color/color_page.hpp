#pragma once
// The editor's colouring mode: two tabs at the top, the papers or the pens at the left edge, and a close button. While
// it is open the character stands in the middle of the free space, and a finger covers its parts with the chosen paper
// or paints on them. Whoever opens the page must keep the parts from being dragged until it sends `Close`.

#include "app/screens/editor/color/color_picker.hpp"
#include "app/screens/editor/color/colorist.hpp"
#include "app/screens/editor/color/material_picker.hpp"
#include "app/screens/editor/sliding.hpp"
#include "lib/logic/state_machine.hpp"

namespace app {

class ColorPage : public engine::Group {
 public:
  /// The child closed the page. It comes once for each opening.
  struct Close {};

  /// It starts closed, with the papers chosen. The children of `role` are the character's parts.
  ColorPage(lib::Context&, std::shared_ptr<engine::Group> role);

  /// Opens the page with the tab that was chosen last. Does nothing while it is open.
  void show() { fsm_.fire(Event::show); }
  /// Returns the middle of the space beside the pickers, where the character stands, in content units.
  static engine::Point freeMiddle();

 private:
  enum class State {
    daemon,      // closed
    ready,       // open
    transition,  // open, while the pickers swap
  };
  enum class Event { show, hide, changeTab, transComplete };
  enum class Tab { material, draw };

  void createTabs();
  void createPickers();
  void onShow();
  void onHide();
  void changeTab(Tab);
  /// Highlights the current tab and lets the fingers paper or paint accordingly.
  void applyTab();
  void moveRole(engine::Point to);
  Sliding& pickerOf(Tab tab) { return tab == Tab::draw ? pens_ : papers_; }

  lib::Context& ctx_;
  const std::shared_ptr<engine::Group> role_;
  const engine::Point roleHome_ = role_->position();  // where the character stands while the page is closed
  Colorist colorist_;
  lib::StateMachine<State, Event> fsm_;
  Tab tab_ = Tab::material;

  std::shared_ptr<engine::Group> tabRow_;
  std::shared_ptr<ColorPicker> colorPicker_;
  Sliding tabs_, papers_, pens_, closeButton_;
};

}  // namespace app
