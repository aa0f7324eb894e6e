#pragma once
// Helpers for parsing short texts, such as "stop_2,time=300".

#include <optional>
#include <string_view>
#include <vector>

namespace lib {

/// Returns the pieces between the separators, without the empty ones. They are views into `text`.
std::vector<std::string_view> split(std::string_view text, char separator);
/// Returns nothing unless the whole text is a finite number.
std::optional<double> toNumber(std::string_view text);

}  // namespace lib
