#pragma once
// The types of a character's parts, and everything that depends on a part's type alone.
//
//   if (count < traits(part.type).max) ...
//   const std::string picture = traits(part.type).name + ".png";
//
// A drawn part and one cut from paper have the same type, and so have a left and a right one.

#include <optional>
#include <string>
#include <string_view>

#include "engine/core/geometry.hpp"

namespace app {

enum class PartType { face, mouth, beard, eye, nose, eyebrow, hair, horn, glasses, hat, ear, body, hand, leg };

/// How far the size slider shrinks and enlarges a part, both as positive shares of its size.
struct ScaleRange {
  double lower = 0.5, upper = 0.5;
  friend bool operator==(const ScaleRange&, const ScaleRange&) = default;
};

struct PartTraits {
  /// The type's name in documents, in the paths of assets and in scripts: "face", "eye", "hand" ...
  std::string name;
  /// The fewest and the most parts of this type that the editor lets a character have.
  int min = 0, max = 0;
  /// The usual size in content units. A larger cut part is shrunk into it. Hats and ears have none, and stay as large
  /// as they are.
  engine::Size wh = {};
  ScaleRange scale = {};
  /// Whether it is carried by a face, as eyes and hair are, instead of standing in the character itself.
  bool isMember = false;
  /// Whether a finger on this member picks up the whole face.
  bool picksUpFace = false;
  /// Whether a drawn one follows the face's emotions while the character plays.
  bool showsEmotions = false;
  /// Whether a drawn one keeps the shadow of its paper while the character plays.
  bool keepsShadow = true;
};

const PartTraits& traits(PartType);
/// Whether parts of this type are put on the head in a step of their own, after the rest of the face.
inline bool isAttachment(PartType type) { return type == PartType::horn || type == PartType::glasses; }

/// Returns the type of a name such as "eye" or of a part's full name such as "eye/3_l"; nothing for any other text.
std::optional<PartType> partTypeNamed(std::string_view name);
/// Returns the type of a role's prefix: "body", or one with "hand" or "leg" in it; nothing for any other text.
std::optional<PartType> partTypeOfPrefix(std::string_view prefix);
/// Returns the name of a drawn part's skeleton. The right one of a pair, "eye/3_r", has that of the left one.
std::string skeletonNameOf(std::string spineName);

}  // namespace app
