#pragma once

#include "characters.hpp"
#include "collage.hpp"

namespace bake {

/// The sample characters that children rebuild.
///   course KEY ROLE id=ORDER face=NAME eye=NAME hair=NAME@X,Y,SCALE ...
/// A part without a place goes where its type belongs on a face. Of a sided part both sides are taken.
/// paper.ATTACHMENT=ID covers a piece with a paper from the start.
class Courses {
public:
  Courses(const std::vector<Line>& lines, const Characters& characters);

  void orderPictures(Assets& assets);
  void writeDocuments(Assets& assets) const;

private:
  struct Course {
    const Line* line;
    nlohmann::ordered_json document = {};
  };

  /// Puts the character together; the pictures of its parts must be there.
  std::vector<Snippet> assemble(const Assets& assets, Course& course) const;

  const Characters& characters;
  std::vector<Course> courses;
};

}  // namespace bake
