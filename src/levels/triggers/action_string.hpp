#pragma once
// Action strings, in which level documents and code write what is to happen:
//
//   move_to,dx=200,onComplete={audio,name=bell;destroy};rotate,target=wheel,delay=500
//
// ";" separates actions and "," their items. The first item is the action's name. In every further one the text after
// the last "=" is the value and the text before it the key; items without "=" are ignored. A group in braces stays
// whole, and a value that holds one becomes that group, braces included. White space counts like any other character.

#include <string>
#include <string_view>
#include <vector>

#include "levels/triggers/value.hpp"

namespace levels {

struct ActionText {
  std::string name;
  Properties properties;  // all values are texts
};

/// Reads a list of actions. A ";" at the very end adds none, but any other empty piece is an action without a name.
std::vector<ActionText> parseActions(std::string_view text);
/// Reads one action, in which ";" is an ordinary character.
ActionText parseAction(std::string_view text);

/// Returns a list without the actions of these names. Those in its groups stay.
std::string withoutActions(std::string_view text, const std::vector<std::string_view>& names);

/// Removes all braces, also inner ones. This turns a group into the action string or the list that it holds.
std::string withoutBraces(std::string text);

}  // namespace levels
