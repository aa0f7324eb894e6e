#include "levels/triggers/action_string.hpp"

#include <algorithm>

namespace levels {
namespace {

/// Returns the text with the contents of its outermost groups replaced by dots, so that searches pass over them. A
/// brace without a partner becomes a dot too.
std::string maskGroups(std::string_view text) {
  std::vector<size_t> open, closing(text.size(), 0);  // for each opening brace, where its partner stands
  for (size_t i = 0; i < text.size(); ++i) {
    if (text[i] == '{') open.push_back(i);
    if (text[i] != '}' || open.empty()) continue;
    closing[open.back()] = i;
    open.pop_back();
  }
  std::string mask(text);
  for (size_t i = 0; i < mask.size(); ++i) {
    if (closing[i] > 0) {
      std::fill(mask.begin() + i + 1, mask.begin() + closing[i], '.');
      i = closing[i];
    } else if (mask[i] == '{' || mask[i] == '}') {
      mask[i] = '.';
    }
  }
  return mask;
}

/// Splits a text at the separators that stand outside braces. Empty pieces are kept.
std::vector<std::string_view> splitOutsideGroups(std::string_view text, char separator) {
  const std::string mask = maskGroups(text);
  std::vector<std::string_view> pieces;
  for (size_t start = 0; start <= text.size(); start += pieces.back().size() + 1)
    pieces.push_back(text.substr(start, mask.find(separator, start) - start));
  return pieces;
}

void readProperty(std::string_view item, Properties& properties) {
  const std::string mask = maskGroups(item);
  const size_t equals = mask.rfind('=');
  if (equals == mask.npos) return;
  const size_t group = mask.find('{', equals);
  const auto value =
      group == mask.npos ? item.substr(equals + 1) : item.substr(group, mask.find('}', group) + 1 - group);
  properties[std::string(item.substr(0, equals))] = std::string(value);
}

}  // namespace

std::vector<ActionText> parseActions(std::string_view text) {
  auto pieces = splitOutsideGroups(text, ';');
  if (pieces.back().empty()) pieces.pop_back();
  std::vector<ActionText> actions;
  for (const auto piece : pieces) actions.push_back(parseAction(piece));
  return actions;
}

ActionText parseAction(std::string_view text) {
  const auto items = splitOutsideGroups(text, ',');
  ActionText action{std::string(items.front()), {}};
  for (size_t i = 1; i < items.size(); ++i) readProperty(items[i], action.properties);
  return action;
}

std::string withoutActions(std::string_view text, const std::vector<std::string_view>& names) {
  std::string rest;
  for (const auto piece : splitOutsideGroups(text, ';'))
    if (std::ranges::find(names, piece.substr(0, piece.find(','))) == names.end())
      (rest += rest.empty() ? "" : ";") += piece;
  return rest;
}

std::string withoutBraces(std::string text) {
  std::erase_if(text, [](char c) { return c == '{' || c == '}'; });
  return text;
}

}  // namespace levels
