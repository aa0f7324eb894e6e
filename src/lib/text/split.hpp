#pragma once
// Taking short settings apart: "stop_2,time=300".

#include <optional>
#include <string_view>
#include <vector>

namespace lib {

/// The pieces between the separators, without empty ones. They point into the text.
std::vector<std::string_view> split(std::string_view text, char separator);
/// Nothing unless the whole text is a finite number.
std::optional<double> toNumber(std::string_view text);

}  // namespace lib
