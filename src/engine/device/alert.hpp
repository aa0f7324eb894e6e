#pragma once
// A short message above everything, until a button is tapped. The app goes on meanwhile.
//
//   alert("!!", "Not enough storage.", {"Ok"});

#include <functional>
#include <string>
#include <vector>

namespace engine {

/// `onChoice` gets the number of the button, from 1. A message that is shown already is not shown twice.
void alert(const std::string& title, const std::string& message, const std::vector<std::string>& buttons,
           std::function<void(int)> onChoice = {});

}  // namespace engine
