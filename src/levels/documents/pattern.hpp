#pragma once
// The patterns by which level documents choose several joints at once.
//
//   containsMatch("rope_12", "^rope_?%d+$");
//
// A character matches itself and "." matches any. "%" and a letter is a class: a (letters), d (digits), l (lower case),
// u (upper case), s (white space), w (letters and digits), p (punctuation), c (control characters) or x (hexadecimal
// digits); the capital letter is its complement. "%" before anything else takes that character literally. "[...]" is a
// set of characters, ranges and classes, "[^...]" its complement. After an item, "*" or "-" means any number of it, "+"
// at least one and "?" at most one. "^" at the start and "$" at the end tie the pattern to the ends of the text.

#include <string_view>

namespace levels {

/// Returns whether any part of the text matches. Throws when the pattern ends in "%" or in an open set.
bool containsMatch(std::string_view text, std::string_view pattern);

}  // namespace levels
