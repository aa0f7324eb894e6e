/*
 * Splits texts into words, pieces and lines, and puts the place of an error before its message.
 */
#include "text.hpp"

#include <cmath>
#include <iterator>
#include <sstream>
#include <stdexcept>

namespace bake {

std::vector<std::string> wordsOf(const std::string& text) {
  std::istringstream in(text);
  return {std::istream_iterator<std::string>(in), {}};
}

std::vector<std::string> piecesOf(const std::string& text, char separator) {
  std::vector<std::string> pieces;
  std::istringstream in(text);
  for (std::string piece; std::getline(in, piece, separator);) pieces.push_back(piece);
  return pieces;
}

void blame(const std::string& place, const std::function<void()>& work) {
  try {
    work();
  } catch (const std::exception& error) {
    throw std::runtime_error(place + ": " + error.what());
  }
}

void eachLine(const std::string& text, const std::string& prefix,
              const std::function<void(const std::string& line, int number)>& read) {
  int number = 0;
  for (const std::string& whole : piecesOf(text, '\n')) {
    ++number;
    // Without a comment, find returns npos and substr keeps the whole line.
    const std::string line = whole.substr(0, whole.find("//"));
    if (!wordsOf(line).empty()) blame(prefix + std::to_string(number), [&] { read(line, number); });
  }
}

// Adding 0.0 turns a negative zero into a plain one: -0.001 rounds to -0, then gives 0.
double rounded(double value) { return std::round(value * 100) / 100 + 0.0; }

}  // namespace bake
