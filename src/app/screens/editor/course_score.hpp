#pragma once
// How close a build comes to the model of a course.
//
//   const double score = debugScore(collectInformation(model, model.roleScale), collectInformation(roleGroup));

#include <map>
#include <optional>
#include <string>
#include <vector>

#include "engine/display/object.hpp"

namespace app {

/// What the score compares of a character.
struct CharacterInformation {
  struct Entry {
    engine::Point offset;  // from the middle of the body, or of the character, to that of the part, in content units
    double scale = 1;
  };
  /// The entries by the parts' names: "eye/3_l", "roles1/princess/handL".
  std::map<std::string, std::vector<Entry>> transforms;
  /// Returns the number of entries.
  int num() const;
};

/// What a score forgives, and how much it can take away.
struct ScoreRules {
  /// A difference in scale beyond these is a small fault, and a large one.
  double smallFault = 0.15, largeFault = 0.3;
  double mostPenalty = 100;
  /// Whether places count from the middle of the body, and not from that of the whole character.
  bool fromBody = true;
};
/// An older score, which is shown beside the editor's to whoever draws a course.
inline constexpr ScoreRules olderScore{.smallFault = 0.1, .largeFault = 0.25, .mostPenalty = 80, .fromBody = false};

/// Measures the parts in a group as they stand on the screen. `roleScale` is the one that a loaded character was saved
/// with; leave it out for a build on this device. A cut face counts as one part.
CharacterInformation collectInformation(const engine::Group& role, std::optional<double> roleScale = {},
                                        const ScoreRules& = {});

/// Returns 0 to 100. With N parts in the model, a missing part costs 100 / N, a part beyond N costs 50 / N, and a part
/// in a wrong place or size at most 50 / N. A model without parts gives 100 for an empty build and 0 for any other.
double debugScore(const CharacterInformation& model, const CharacterInformation& build, const ScoreRules& = {});

/// Returns the score of `build` against `model`, two groups of parts as they stand on the screen.
double getScore(const engine::Group& model, const engine::Group& build);

}  // namespace app
