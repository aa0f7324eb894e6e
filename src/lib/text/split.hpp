#pragma once
// Helpers for short texts, such as "stop_2,time=300". Pieces are views into the text that they come from.

#include <map>
#include <optional>
#include <regex>
#include <string>
#include <string_view>
#include <vector>

namespace lib {

/// Returns the pieces between the separators, also empty ones in the middle. At either end of the text, an empty piece
/// is left out.
std::vector<std::string_view> split(std::string_view text, char separator);
/// Returns only the pieces that are not empty.
std::vector<std::string_view> fastSplit(std::string_view text, char separator);
/// Returns nothing unless the whole text is a finite number.
std::optional<double> toNumber(std::string_view text);
/// Writes a number in plain decimals, with at most 14 significant digits.
std::string numberText(double);

// The pieces of a text by number, counted from 1. By default they are words; the separator '\t' makes them the fields
// of a table's row, and '\n' the lines of a text.

/// Returns an empty text if there is no such piece.
std::string getWord(std::string_view text, size_t index = 1, char separator = ' ');
inline size_t getWordCount(std::string_view text, char separator = ' ') { return split(text, separator).size(); }
/// Returns the pieces from `first` to `last`, both included, with their separators. `last` may lie beyond the end.
std::string getWords(std::string_view text, size_t first, size_t last = std::string_view::npos, char separator = ' ');
/// Returns the text with one piece replaced.
std::string setWord(std::string_view text, size_t index, std::string_view replacement, char separator = ' ');

/// These lengthen a text with a letter, in front of it or behind it, until it has that length.
std::string lpad(std::string text, size_t length, char letter = ' ');
std::string rpad(std::string text, size_t length, char letter = ' ');

/// Counts how often a pattern occurs in a text. Occurrences don't overlap.
int numOfPatternMatch(const std::string& text, const std::regex& pattern);

/// Writes the entries of a map as "key=value, key=value".
std::string concatPairs(const std::map<std::string, std::string>&, std::string_view separator = ", ",
                        std::string_view equals = "=");

/// Returns the names of numbered tags in lower case, by number. The tag "NUMBER_OF_TAGS" is no tag itself: it tells how
/// many there are, and that is the number under which a tag numbered 0 is found.
std::map<int, std::string> getTagArray(const std::map<std::string, int>& tags);

}  // namespace lib
