#pragma once
// Shows a short message above everything else until one of its buttons is tapped. It blocks all other touches, but the
// call returns at once and the app keeps running.
//
//   alert("!!", "Not enough storage.", {"Ok"});

#include <functional>
#include <string>
#include <vector>

namespace engine {

/// `onChoice` receives the number of the tapped button, counted from 1. If the same message is showing already, the
/// call does nothing.
void alert(const std::string& title, const std::string& message, const std::vector<std::string>& buttons,
           std::function<void(int)> onChoice = {});

/// Shows a message in a window of the desktop's own and waits until it is closed, for a program that has no `Run`.
/// Without a display it does nothing.
void systemAlert(const std::string& title, const std::string& message);

}  // namespace engine
