#pragma once
// The character picker: a popup with the child's saved works, four to a page and the newest first.
//
//   auto picker = view().add<DancerGalleryManager>(*this);
//   picker->addOnSelectListener([this](const Work& work) { invite(work.source()); });
//   picker->setVisible(false);    // until a button calls picker->show()

#include <functional>

#include "app/controls/thumbnails.hpp"
#include "app/popups/trans.hpp"
#include "app/works/works.hpp"
#include "lib/controls/pager_slide_view.hpp"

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
  void addGrid(engine::Group& panel, engine::Size panelSize, engine::DisplayObject& touchRegion);
  std::shared_ptr<engine::DisplayObject> newCell(const lib::PagerSlideViewCell&);
  void addCloseButton(engine::Group& panel, engine::Size panelSize);

  lib::Context& ctx_;
  const std::vector<Work> works_ = Works::newestFirst();
  Thumbnails thumbnails_;
  std::function<void()> onCancel_;
};

}  // namespace app
