#pragma once
// Helpers for reading the notations of art/ and sound/.

#include <functional>
#include <string>
#include <vector>

namespace bake {

/// Splits a text at its white space.
std::vector<std::string> wordsOf(const std::string& text);
/// Splits a text at each separator. An empty text has no pieces, and a separator at the very end adds none.
std::vector<std::string> piecesOf(const std::string& text, char separator);

/// Runs `work`. When it throws, the error is thrown on with "<place>: " before its message.
void blame(const std::string& place, const std::function<void()>& work);

/// Calls `read` for every line that holds more than white space and a comment, which begins with two slashes. `read`
/// gets the line without its comment, and its number from 1. Errors are blamed on `prefix` followed by that number.
void eachLine(const std::string& text, const std::string& prefix,
              const std::function<void(const std::string& line, int number)>& read);

/// Rounds to the two decimals that character documents have. It never returns a negative zero.
double rounded(double value);

}  // namespace bake
