#pragma once
// The desktop's dialogue for choosing a file: the portal org.freedesktop.portal.FileChooser on the session's D-Bus.

#include <optional>
#include <stop_token>
#include <string>

namespace engine {

/// Returns the path of the JPEG or PNG file that the user chose, an empty path when none was chosen, and nothing when
/// the desktop has no portal. It blocks, so call it on a thread of its own. A request to stop closes the dialogue.
std::optional<std::string> askPortalForPhoto(std::stop_token);

}  // namespace engine
