#pragma once
// Parsing and printing JSON. This header only declares the type; to use a value, include <nlohmann/json.hpp> too.
//
//   if (auto level = parseJson(text)) difficulty = level->value("difficulty", 1);

#include <nlohmann/json_fwd.hpp>
#include <optional>
#include <string>
#include <string_view>

namespace engine {

using Json = nlohmann::json;

/// Parses a text that holds any one value. Returns nothing if it is not JSON, or nests more than 500 levels deep.
std::optional<Json> parseJson(std::string_view text);
/// Prints a value on one line. Numbers keep their full precision, and whole ones have no decimal point.
std::string printJson(const Json&);

}  // namespace engine
