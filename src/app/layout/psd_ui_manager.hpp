#pragma once
// A screen, or a part of one, from a layout document, with its buttons wired by name.
//
//   PsdUiManager ui(*this, view(), "game_buttons", true);
//   ui.registerButtonAction("pause", [this] { pause(); });
//
// The layout and its listeners belong to the display tree, so the manager itself need not be kept.

#include "app/layout/layout_loader.hpp"
#include "lib/context.hpp"
#include "lib/touch/button.hpp"

namespace app {

class PsdUiManager {
 public:
  using Listener = lib::Button::Listener;

  /// Builds the layout on top of `parent`. With `autoPressSound`, the buttons at its top level play the owner's tap
  /// sound when they are pressed.
  PsdUiManager(lib::Context& owner, engine::Group& parent, const std::string& layoutName, bool autoPressSound = false);

  const std::shared_ptr<LayoutNode>& getLayout() const { return layout_; }
  /// Returns the folder of the layout's pictures, with a closing slash.
  std::string getImagePath() const { return LayoutLoader::getImagePath(name_); }
  /// Finds an element by its name or by a path like "btns1/btns/close". Throws if there is none.
  template <class T = engine::DisplayObject>
  std::shared_ptr<T> getChild(const std::string& path) const {
    return layout_->getChild<T>(path);
  }
  /// Builds another copy of an element, which is in no group yet.
  std::shared_ptr<engine::DisplayObject> clone(const std::string& path) const {
    return LayoutLoader::clone(name_, *getChild(path));
  }

  /// Adds listeners to a button and returns its element. Either listener may be empty. Throws if it is no button.
  std::shared_ptr<engine::DisplayObject> registerButton(const std::string& path, Listener onPress,
                                                        Listener onRelease) const;
  void registerButtonAction(const std::string& path, Listener onRelease) const {
    registerButton(path, {}, std::move(onRelease));
  }

 private:
  std::string name_;
  std::shared_ptr<LayoutNode> layout_;
};

/// Shows a group only through a grey picture, whose middle lies on the element `maskCoord`. Throws if the picture can't
/// be loaded.
void groupMask(engine::Group&, const engine::DisplayObject& maskCoord, const std::string& maskPath);

}  // namespace app
