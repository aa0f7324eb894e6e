#pragma once
// A character as it is stored: "data.json" in the folder of a work or a course.
//
//   {"version": 1, "roleScale": 1, "info": [ELEMENT, ...]}                                          the lowest first
//   ELEMENT: {"spineType", "spine", "partials": [[PREFIX, STATE]], "custom", "children", "isHeadComponent",
//             "transform": {"x", "y", "xScale", "yScale", "rotation"}}
//
// Documents also come from the online gallery, so nothing in them is trusted: a damaged element is left out with a
// debug line, and so is whatever exceeds the `CharacterBudget`. A name that could lead to another file counts as
// missing. Those of uploads and downloads are read beside the loop, so reading uses nothing that `lib::App` shares.

#include <map>
#include <optional>
#include <string>
#include <vector>

#include "app/character/character_budget.hpp"
#include "app/character/character_source.hpp"
#include "app/character/part_type.hpp"
#include "engine/core/geometry.hpp"
#include "engine/json/json.hpp"

namespace app {

/// Tells whether a part is drawn or cut out; stored as "spineType". Its `PartType` tells what it is, such as a hand.
enum class PartKind {
  head,           // a drawn face
  headComponent,  // a drawn mouth, nose, hair ...
  eye,
  other,        // the body, a hand or a leg of a role
  headGroup,    // a face cut from paper
  customGroup,  // any other part cut from paper
  cutoff,       // one piece of these two
};

/// The paper of a surface, and the name of its painting. Either may be empty.
struct SurfaceData {
  std::string material = {}, paint = {};
  friend bool operator==(const SurfaceData&, const SurfaceData&) = default;
};
/// The surfaces of a drawn part, by the names of their attachments.
using SurfaceRecords = std::map<std::string, SurfaceData, std::less<>>;

struct CutPieceData {
  SurfaceData surface = {};
  std::vector<engine::Point> vertices = {};  // on the cutting sheet; at least three, and the outline may cross itself
};

/// The positions of a cut face's pieces and of its members, in the face's coordinates.
struct CutFaceData {
  engine::Point cutoffGroup = {}, othersGroup = {};
};

/// Selects the slots of a role whose names begin with the prefix, and tells whether they are drawn.
struct Partial {
  std::string prefix;
  bool drawn = true;
};

struct CharacterElement {
  struct Transform {
    engine::Point position = {};
    double xScale = 1, yScale = 1, rotation = 0;
  };

  PartKind spineType = PartKind::other;
  PartType type = PartType::body;  // meaningless for a cut piece
  std::string spine = {};          // "<type>/<name>" or "roles1/<role>"; there may be no such part
  std::vector<Partial> partials = {};
  Transform transform = {};  // in the holder's coordinates
  Transform world = {};      // on the screen when it was saved; written for peers, never read
  // Its "custom": `surfaces` for a drawn part, `piece` for a cut piece, `offsets` for a cut face.
  SurfaceRecords surfaces = {};
  CutPieceData piece = {};
  CutFaceData offsets = {};
  std::vector<CharacterElement> children = {};  // pieces and members, as far as the kind holds them
};

struct CharacterDocument {
  CharacterSource source = {};  // where the paintings lie
  double roleScale = 1;         // `DrawConfig::roleScale` of the device that saved it
  bool isFreeMode = false;
  std::vector<CharacterElement> info = {};
  CharacterBudget budget = {};  // what the elements and their paintings were charged to

  /// Reads "data.json" in the source's folder. Returns nothing when it is missing, too long, or has no list "info".
  [[nodiscard]] static std::optional<CharacterDocument> load(const CharacterSource&);
  /// Returns what the file holds, or nothing when it is missing, damaged or longer than any character's document.
  [[nodiscard]] static std::optional<engine::Json> loadJson(const std::string& file, engine::Directory);
  /// Reads a parsed document, whose paintings lie in the source's folder.
  [[nodiscard]] static std::optional<CharacterDocument> read(const engine::Json&, const CharacterSource&);

  /// Returns the content of "data.json".
  engine::Json toJson() const;
  /// Returns the names of all paintings that it mentions, depth first. Most have no file: every surface has a name.
  std::vector<std::string> paintNames() const;
};

/// Whether a name can stand in a path without leading elsewhere: 1 to 100 letters, digits, "_" and "-".
bool isPlainName(std::string_view);

}  // namespace app
