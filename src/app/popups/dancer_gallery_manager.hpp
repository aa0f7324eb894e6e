#pragma once
// The character picker: a popup with the child's saved works, four to a page and the newest first.
//
//   auto picker = view().add<DancerGalleryManager>(*this);
//   picker->addOnSelectListener([this](const Work& work) { invite(work.source()); });
//   picker->setVisible(false);    // until a button calls picker->show()

#include <functional>

#include "app/popups/gallery.hpp"
#include "app/popups/trans.hpp"

namespace app {

class DancerGalleryManager : public Trans {
 public:
  /// It is visible at once and lists the works that are saved now. The context plays its sounds and runs its tweens.
  explicit DancerGalleryManager(lib::Context& ctx);

  // These pop it in and out. It takes no touches while it moves.
  void show();
  void hide(std::function<void()> onHidden = {});

  /// Adds a listener that is called at the tap on a work, as the picker begins to hide.
  void addOnSelectListener(std::function<void(const Work&)>);
  /// Sets the one listener that is called when the close button has hidden the picker.
  void addOnCancelListener(std::function<void()> listener) { onCancel_ = std::move(listener); }

 protected:
  void onRemove() override { onCancel_ = nullptr; }

 private:
  void addCloseButton(engine::Group& panel, engine::Size panelSize);

  lib::Context& ctx_;
  std::shared_ptr<Gallery> gallery_;
  std::function<void()> onCancel_;
};

}  // namespace app
