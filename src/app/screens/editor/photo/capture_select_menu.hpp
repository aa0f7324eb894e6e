#pragma once
// The popup that asks where the face photo shall come from. It offers the camera only where there is one, and never on
// Android. It is hidden at first, and hides again before it calls back.

#include "app/popups/trans.hpp"
#include "lib/core/callback.hpp"

namespace app {

class CaptureSelectMenu : public Trans {
 public:
  struct Choices {
    lib::Callback<> onTakePhoto, onSelectPhoto, onClose;
  };
  CaptureSelectMenu(lib::Context&, const Choices&);

  void show();
};

}  // namespace app
