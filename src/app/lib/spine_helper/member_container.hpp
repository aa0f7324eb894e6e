#pragma once
// The group in which a face carries its eyes, mouth, hair and so on. They lie in the order of their types, and within
// a type in the order of coming. A member that is removed, or put into another group, is a member no longer.

#include <functional>
#include <string_view>
#include <vector>

#include "app/lib/spine_helper/character_part.hpp"

namespace app {

class MemberContainer : public engine::Group {
 public:
  /// It stays where it is on the screen. False when it is a member already.
  bool addMember(const std::shared_ptr<CharacterPart>&);
  /// It keeps its own place, scale and rotation, which now count in here.
  bool addMemberInLocalPosition(const std::shared_ptr<CharacterPart>&);
  /// It counts no longer, but stays in sight until its caller takes it away.
  void removeMember(const CharacterPart&);
  bool include(const CharacterPart&) const;

  /// In the order of coming; without a type all of them.
  std::vector<CharacterPart*> getMembersByKey(std::optional<PartType> = {}) const;
  int getMembersCount(PartType type) const { return static_cast<int>(getMembersByKey(type).size()); }
  /// Allocates nothing; `visit` must not add or remove members.
  template <class F>
  void eachMember(F visit) const {
    for (const auto& member : members_)
      if (const auto part = member.lock(); part && part->parent() == this) visit(*part);
  }

  /// Is there a member by which the whole face is picked up? Mouths and noses are none.
  bool shapeContains(engine::Point content) const;

  /// Every drawn member that has this animation plays it once. When the longest is over, all come to rest.
  void playEmotion(std::string_view name);

 private:
  void enlist(const std::shared_ptr<CharacterPart>&);
  void rearrangeMembers();

  std::vector<std::weak_ptr<CharacterPart>> members_;
  int emotions_ = 0;  // so far: the end of an earlier one must not cut the latest short
};

}  // namespace app
