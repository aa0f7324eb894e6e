#pragma once
// Tells that the server could not be reached. The tip lies above all scenes until its button closes it.

#include <string>

namespace server::Tips {

/// Shows the beginning of the text. While an earlier tip is up, nothing happens.
void create(const std::string& text);

}  // namespace server::Tips
