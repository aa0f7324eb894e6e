#pragma once
// The built-in courses: characters that the child rebuilds after a model. They also stand in where a screen needs more
// characters than the child has made.

#include <string>
#include <vector>

#include "app/character/character_source.hpp"

namespace app {

struct Course {
  std::string key;  // "custom" is free building
  int id = 0;       // its place in the list of courses
  bool isFree() const { return key == "custom"; }
  CharacterSource source() const { return {"assets/course/" + key + "/", engine::Directory::resource}; }
};

/// Returns all courses in their order, free building first.
std::vector<Course> allCourses();
/// Returns the characters of `count` different courses, drawn at random, or of all courses if there are fewer.
std::vector<CharacterSource> randomCourses(int count);

}  // namespace app
