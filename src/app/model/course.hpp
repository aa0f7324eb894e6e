#pragma once
// The built-in courses: characters to build after a picture, and to fill a stage with.

#include <string>
#include <vector>

#include "app/lib/spine_helper/character_source.hpp"

namespace app {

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
