#pragma once
// JSON texts. Who reads or builds values includes <nlohmann/json.hpp> too.
//
//   if (auto level = parseJson(text)) difficulty = level->value("difficulty", 1);

#include <nlohmann/json_fwd.hpp>
#include <optional>
#include <string>
#include <string_view>

namespace engine {

using Json = nlohmann::json;

/// Any value is a whole text. Nothing when the text is no JSON, or nested deeper than any sane document.
std::optional<Json> parseJson(std::string_view text);
/// Numbers keep their full precision, whole ones are written without a decimal point.
std::string printJson(const Json&);

}  // namespace engine
