#include "engine/json/json.hpp"

#include <algorithm>
#include <cctype>
#include <nlohmann/json.hpp>

namespace engine {

namespace json {

/// Tells whether the text nests too deeply. Copying, comparing and printing a value recurse, so a text of a million
/// brackets would overflow the stack.
bool tooDeep(std::string_view text) {
  constexpr int limit = 500;
  int depth = 0;
  bool inString = false;
  for (size_t i = 0; i < text.size(); ++i) {
    const char c = text[i];
    if (inString) {
      if (c == '\\')
        ++i;
      else if (c == '"')
        inString = false;
    } else if (c == '"') {
      inString = true;
    } else if (c == '[' || c == '{') {
      if (++depth > limit) return true;
    } else if (c == ']' || c == '}') {
      --depth;
    }
  }
  return false;
}

/// Rewrites whole numbers in a JSON text without their fraction: 3.0 becomes 3.
void dropZeroFractions(std::string& text) {
  size_t to = 0;
  bool inString = false;
  for (size_t i = 0; i < text.size(); ++i) {
    const char c = text[i];
    if (inString && c == '\\') {
      text[to++] = c;
      text[to++] = text[++i];
      continue;
    }
    if (c == '"') inString = !inString;
    if (!inString && c == '.' && text[i + 1] == '0' && (i + 2 == text.size() || !std::isalnum(text[i + 2]))) {
      ++i;
      continue;
    }
    text[to++] = c;
  }
  text.resize(to);
}

}  // namespace json

std::optional<Json> parseJson(std::string_view text) {
  if (json::tooDeep(text)) return {};
  Json value = Json::parse(text, nullptr, false);
  if (value.is_discarded()) return {};
  return value;
}

std::string printJson(const Json& value) {
  std::string text = value.dump(-1, ' ', false, Json::error_handler_t::replace);
  json::dropZeroFractions(text);
  return text;
}

}  // namespace engine
