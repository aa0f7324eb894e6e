#pragma once
// The group in which a face carries its eyes, mouth, hair and so on. They are stacked by `DrawConfig::order`, and
// within a type in the order of adding. A member that is removed, or put into another group, is a member no longer.

#include <functional>
#include <string_view>
#include <vector>

#include "app/character/character_part.hpp"
#include "app/character/spine_animation.hpp"

namespace app {

class MemberContainer : public engine::Group {
 public:
  /// Adds a part, keeping its place on the screen. Returns false when it is a member already.
  bool addMember(const PartRef&);
  /// Does the same, but keeps the part's position, scale and rotation as they are.
  bool addMemberInLocalPosition(const PartRef&);
  /// Moves a part from the screen's corner to a point of the face, and adds it.
  bool addChildToMainRegion(const PartRef&, engine::Point onFace);
  /// Ends the membership. The part stays a visible child until the caller removes it.
  void removeMember(const CharacterPart&);
  bool include(const CharacterPart&) const;

  /// Returns the members of a type, or all members, in the order in which they were added.
  std::vector<CharacterPart*> getMembersByKey(std::optional<PartType> = {}) const;
  int getMembersCount(PartType type) const { return static_cast<int>(getMembersByKey(type).size()); }
  /// Calls `visit` for each member without allocating. It must not add or remove members.
  template <class F>
  void eachMember(F visit) const {
    for (const auto& member : members_)
      if (const auto part = member.lock(); part && part->parent() == this) visit(*part);
  }

  /// Whether this point, in content coordinates, is on a member whose type has the trait `picksUpFace`.
  bool shapeContains(engine::Point content) const;

  /// Every drawn member that has this animation plays it. `onComplete` is called when the longest one ends, unless
  /// another emotion has begun by then. Returns false when no member has it; then nothing plays and nothing is called.
  bool playEmotion(std::string_view name, AnimationOptions options = {}, int track = 0) {
    return selectToPlay([](auto&) { return true; }, name, std::move(options), track);
  }
  /// Does the same with those members alone that pass the filter.
  bool selectToPlay(const std::function<bool(const CharacterPart&)>& filter, std::string_view name,
                    AnimationOptions = {}, int track = 0);
  /// All members return to rest.
  void endEmotion();
  /// Freeze and continue what the members play.
  void pause();
  void resume();

 private:
  void enlist(const PartRef&);
  void rearrangeMembers();

  std::vector<std::weak_ptr<CharacterPart>> members_;
  int emotions_ = 0;  // counts them, so that the end of an earlier one is not taken for that of the latest
};

}  // namespace app
