#pragma once
// Tells that the server could not be reached. The tip lies above all scenes until its button closes it.

#include <string>

#include "lib/core/callback.hpp"

namespace server::Tips {

struct Images {
  std::string frame = "assets/images/scene/webview/ui7-kuang-1-1.png";
  std::string icon = "assets/images/scene/webview/ui7-icon-1-1.png";
  std::string close = "assets/images/scene/common/ui7-icon-x.png";
};

/// Shows the beginning of the text. `cancelCall` is called when the button has closed the tip. While an earlier tip is
/// up, nothing happens.
void create(const std::string& text, const Images& = {}, const lib::Callback<>& cancelCall = {});

}  // namespace server::Tips
