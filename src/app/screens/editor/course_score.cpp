#include "app/screens/editor/course_score.hpp"

#include <algorithm>

#include "app/character/draw_config.hpp"
#include "app/character/member_container.hpp"
#include "app/character/spine_partial.hpp"
#include "lib/graphics/display_ext.hpp"
#include "lib/math/geometry.hpp"

namespace app {
namespace course_score {

using Entries = std::vector<CharacterInformation::Entry>;

std::string keyOf(const CharacterPart& part) {
  const auto* limb = dynamic_cast<const SpinePartial*>(&part);
  return limb ? part.spineName + "/" + limb->prefix() : part.spineName;
}

struct Mismatch {
  double distance, scaleDifference;

  /// Returns 0 for a part that is right, 1 for one that is nearly right, and 2 for a wrong one.
  int weight(const ScoreRules& rules) const {
    if (distance > 192 || scaleDifference > rules.largeFault) return 2;
    return distance > 128 || scaleDifference > rules.smallFault ? 1 : 0;
  }
};

/// Returns the nearest pairs of two lists, as many as the shorter one has entries.
std::vector<Mismatch> nearestPairs(const Entries& model, const Entries& build) {
  std::vector<Mismatch> pairs;
  for (const auto& a : model)
    for (const auto& b : build) pairs.push_back({lib::distance(a.offset, b.offset), std::abs(a.scale - b.scale)});
  std::ranges::sort(pairs, {}, &Mismatch::distance);
  pairs.resize(std::min(model.size(), build.size()));
  return pairs;
}

}  // namespace course_score

int CharacterInformation::num() const {
  size_t count = 0;
  for (const auto& [key, entries] : transforms) count += entries.size();
  return static_cast<int>(count);
}

CharacterInformation collectInformation(const engine::Group& role, std::optional<double> roleScale,
                                        const ScoreRules& rules) {
  const auto parts = partsIn(role);
  const auto body = std::ranges::find(parts, PartType::body, &CharacterPart::type);
  const engine::Point centre =
      body == parts.end() || !rules.fromBody ? lib::getWorldPos(role) : lib::getWorldPos(**body);

  CharacterInformation information;
  const auto add = [&](const CharacterPart& part, double factor) {
    information.transforms[course_score::keyOf(part)].push_back(
        {lib::getWorldPos(part) - centre, part.xScale() * factor});
  };
  for (const PartRef& part : parts) {
    if (part->spineType == PartKind::head) part->members()->eachMember([&](auto& member) { add(member, 1); });
    add(*part, roleScale ? drawConfig().roleScale / *roleScale : 1);
  }
  return information;
}

double debugScore(const CharacterInformation& model, const CharacterInformation& build, const ScoreRules& rules) {
  if (model.num() == 0) return build.num() == 0 ? 100 : 0;
  int matches = 0, weights = 0;
  for (const auto& [key, entries] : model.transforms) {
    const auto built = build.transforms.find(key);
    if (built == build.transforms.end()) continue;
    for (const auto& pair : course_score::nearestPairs(entries, built->second)) {
      ++matches;
      weights += pair.weight(rules);
    }
  }
  const double unit = 50.0 / model.num();
  const double misplaced = std::min(50.0, weights * unit / 2);
  const double missing = (model.num() - matches) * 2 * unit;
  const double surplus = std::max(0, build.num() - model.num()) * unit;
  return 100 - std::min(rules.mostPenalty, misplaced + missing + surplus);
}

double getScore(const engine::Group& model, const engine::Group& build) {
  return debugScore(collectInformation(model), collectInformation(build));
}

}  // namespace app
