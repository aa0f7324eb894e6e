#pragma once

#include "characters.hpp"
#include "collage.hpp"

namespace bake {

/// The sample characters that children rebuild.
///   course KEY ROLE id=ORDER face=NAME eye=NAME hair=NAME@X,Y ...
/// KEY names the character's folder below assets/course/. The list of courses is sorted by id.
/// A face part goes where its type belongs, moved by X and Y; of a sided part both sides are taken. Everything has the
/// size at which the editor gives it to the child, who could not build the character otherwise.
class Courses {
 public:
  Courses(const std::vector<Line>& lines, const Characters& characters);

  /// Puts the characters together and orders their thumbnails. The pictures of their parts must have been rendered.
  void orderPictures(Assets& assets);
  /// Writes what `orderPictures` has put together, and the list of courses.
  void writeDocuments(Assets& assets) const;

 private:
  struct Course {
    std::string key;
    int id;
    const Line* line;
    nlohmann::ordered_json document = {};
  };

  const Characters& characters_;
  std::vector<Course> courses_;
};

}  // namespace bake
