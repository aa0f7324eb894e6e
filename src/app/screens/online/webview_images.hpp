#pragma once

#include <string>

namespace app::webview {

/// Returns the path of one of the online gallery's pictures.
inline std::string image(const std::string& file) { return "assets/images/scene/webview/" + file; }

}  // namespace app::webview
