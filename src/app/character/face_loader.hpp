#pragma once
// Faces that are stored alone, in an older kind of document. The build writes one for each course,
// "assets/faces/5/data.json":
//
//   {"scene": "face_5", "layout": [{"jsonFilename": "face/5", "parts": {"main": {"eye": [MEMBER, ...], ...}}}]}
//   MEMBER: {"jsonFilename": "eye/3_l", "transform": {"position": [x, y], "localSpace": true}}
//
// The face is named in either way. A member's position is relative to the middle of the face's paper or, without
// `localSpace`, on the screen. The face's painting is "paint.png" in the same folder. Nothing in a document is trusted:
// the rules and the budget of `CharacterDocument` hold here too.

#include <optional>
#include <string>
#include <vector>

#include "app/character/character_part.hpp"
#include "app/character/part_options.hpp"

namespace app {

struct FaceLoader {
  /// Returns the face with its members, standing at a point of the screen, but in no group yet. Returns null if the
  /// document is missing or damaged, or has no face.
  static PartRef load(const std::string& file, engine::Directory, const PartOptions& = {}, engine::Point place = {});
};

/// The layout of a face, as an artist has drawn it.
struct FaceLayout {
  struct Element {
    std::string type, name;  // `name` carries settings; "visible=0" hides the element
    engine::Point position;  // on the artist's canvas
    bool isHide = false;
    engine::Point localPos = {};  // from the middle of the face; only hidden elements have one
  };
  std::vector<Element> layout;
  /// The middle of all hidden elements but the mouth, from the middle of the face. (0, 0) if there is none.
  engine::Point center;

  /// Returns nothing if the document is missing or damaged.
  static std::optional<FaceLayout> load(const std::string& file, engine::Directory = engine::Directory::resource);
};

}  // namespace app
