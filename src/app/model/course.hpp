#pragma once
// The built-in courses: characters to build after a picture, and to fill a stage with.

#include <string>
#include <vector>

#include "engine/files/directory.hpp"

namespace app {

/// Where a character's document lies: a course among the assets, or a saved work. The folder ends with "/".
struct CharacterSource {
  std::string folder;
  engine::Directory directory = engine::Directory::documents;
  friend bool operator==(const CharacterSource&, const CharacterSource&) = default;
};

struct Course {
  std::string key;  // "custom" is free building
  int id = 0;       // their order
  bool isFree() const { return key == "custom"; }
  CharacterSource source() const { return {"assets/course/" + key + "/", engine::Directory::resource}; }
};

/// All in their order, free building first.
std::vector<Course> allCourses();
/// Different ones by chance; fewer when there are not so many.
std::vector<CharacterSource> randomCourses(int count);

}  // namespace app
