#pragma once

#include <filesystem>
#include <string>
#include <vector>

#include "drawing.hpp"

namespace bake {

/// One line of a list: plain words, then name=value pairs.
struct Line {
  std::vector<std::string> words = {};
  Values values = {};
  std::filesystem::path folder = {};  // the list's folder, in which drawings are sought
  std::string place = {};             // file and line, for messages

  /// Returns a plain word or a value. Throws a plain message when the line lacks it.
  const std::string& word(size_t index) const;
  const std::string& value(const std::string& name) const;
  /// Reads the drawing of that name beside the list and fills in the line's values. `extra` overrides them.
  Drawing drawing(const std::string& name, const Values& extra = {}) const;
  /// Returns the text of that drawing with the sheets of other drawings put in, but its names not filled in yet.
  std::string sketch(const std::string& name, const Values& extra = {}) const;
};

/// Throws when the text is anything but a number.
double numberOf(const std::string& text);

/// Reads every list (*.list) below a folder, outer folders first and then by name. Two kinds of lines are taken
/// care of here and are not returned:
///   name KEY VALUE ...   KEY stands for VALUE wherever it is given as a value, in this list and in those after it
///   set name=value ...   the values of the lines below, up to the next set
/// Two slashes begin a comment.
std::vector<Line> readLists(const std::filesystem::path& folder);

}  // namespace bake
