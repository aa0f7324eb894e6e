#pragma once
// The edit page: a photo under the cover. One finger, anywhere on the screen, moves it; more fingers also turn it and
// zoom it between half and twice its size. A circle or square for a hole has handles. The page's owner removes it after
// any exit.

#include "app/screens/editor/photo/photo_page.hpp"

namespace app {

class EditUI : public PhotoPage {
 public:
  struct Exits {
    /// Receives what `FaceCover::takePicture` makes of the photo.
    lib::Callback<const std::shared_ptr<engine::DisplayObject>&> onConfirm;
    lib::Callback<> onClose;
    /// Without it the page has no back button.
    lib::Callback<> onBack = {};
  };
  /// Takes the photo over, and puts it at the screen's centre.
  EditUI(lib::Context&, std::shared_ptr<engine::DisplayObject> photo, const std::string& coverType, Exits);

 private:
  void addButtons();
  void confirm();

  const Exits exits_;
  const std::shared_ptr<engine::DisplayObject> photo_;
  std::shared_ptr<engine::DisplayObject> gestureArea_;
};

}  // namespace app
