#include "app/works/course.hpp"

#include <algorithm>

#include "engine/run.hpp"
#include "lib/files/data.hpp"

namespace app {

std::vector<Course> allCourses() {
  std::vector<Course> courses{{"custom", 0}};
  if (const auto table = lib::Data::loadJson("assets/course_info.json", engine::Directory::resource))
    for (auto& [key, entry] : table->items()) courses.push_back({key, entry.at("id")});
  std::sort(courses.begin(), courses.end(), [](auto& a, auto& b) { return a.id < b.id; });
  return courses;
}

std::vector<CharacterSource> randomCourses(int count) {
  std::vector<CharacterSource> sources;
  for (auto& course : allCourses())
    if (!course.isFree()) sources.push_back(course.source());
  std::shuffle(sources.begin(), sources.end(), engine::run().random);
  sources.resize(std::clamp<int>(count, 0, sources.size()));
  return sources;
}

}  // namespace app
