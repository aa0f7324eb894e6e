#pragma once
// A screen, or a part of one, from a layout document, with its buttons wired by name.
//
//   PsdUiManager ui(*this, view(), "game_buttons", true);
//   ui.registerButtonAction("pause", [this] { pause(); });
//
// What it built and wired stays when it goes.

#include "app/model/loader/psd_loader/loader.hpp"
#include "lib/context.hpp"
#include "lib/ui/component/button.hpp"

namespace app {

class PsdUiManager {
 public:
  using Listener = lib::Button::Listener;

  /// `autoPressSound`: the buttons of the top level play the owner's tap when they are pressed.
  PsdUiManager(lib::Context& owner, engine::Group& parent, const std::string& layoutName, bool autoPressSound = false);

  const std::shared_ptr<LayoutNode>& getLayout() const { return layout_; }
  std::string getImagePath() const { return LayoutLoader::getImagePath(name_); }
  /// By a name, or a path like "btns1/btns/close".
  template <class T = engine::DisplayObject>
  std::shared_ptr<T> getChild(const std::string& path) const {
    return layout_->getChild<T>(path);
  }
  /// It stands nowhere yet.
  std::shared_ptr<engine::DisplayObject> clone(const std::string& path) const {
    return LayoutLoader::clone(name_, *getChild(path));
  }

  /// Answers the element. Throws when it is no button.
  std::shared_ptr<engine::DisplayObject> registerButton(const std::string& path, Listener onPress,
                                                        Listener onRelease) const;
  void registerButtonAction(const std::string& path, Listener onRelease) const {
    registerButton(path, {}, std::move(onRelease));
  }

 private:
  std::string name_;
  std::shared_ptr<LayoutNode> layout_;
};

}  // namespace app
