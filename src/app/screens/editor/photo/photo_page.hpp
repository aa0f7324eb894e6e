#pragma once
// What the camera page and the edit page share: their buttons, and the short moment in which a picture is taken.

#include <functional>
#include <string>

#include "app/screens/editor/photo/face_cover.hpp"
#include "lib/context.hpp"
#include "lib/controls/image_button.hpp"

namespace app {

class PhotoPage : public engine::Group {
 protected:
  /// See `FaceCover` for the cover's types.
  PhotoPage(lib::Context&, const std::string& coverType);

  struct ButtonSpec {
    std::string name;
    std::string image = {};        // the name of its picture, if that is not its own name
    lib::Callback<> onPress = {};  // is called in place of the tap sound
    lib::Callback<> onRelease;
  };
  std::shared_ptr<lib::ImageButton> addButton(const ButtonSpec&);

  /// Hides the cover, hides and silences the buttons, and calls `take` 100 ms later.
  void flash(std::function<void()> take);

  void onRemove() override { timers_.cancelAll(); }

  lib::Context& ctx_;
  // The layers, the lowest first.
  const std::shared_ptr<engine::Group> underCover_;
  const std::shared_ptr<FaceCover> cover_;

 private:
  const std::shared_ptr<engine::Group> buttons_;
  lib::TimerManager timers_;
};

}  // namespace app
