#include "app/character/member_container.hpp"

#include <algorithm>

#include "app/character/draw_config.hpp"
#include "lib/graphics/display_ext.hpp"

namespace app {

bool MemberContainer::addMember(const PartRef& part) {
  if (include(*part)) return false;
  lib::changeParent(*part, *this);
  enlist(part);
  return true;
}

bool MemberContainer::addMemberInLocalPosition(const PartRef& part) {
  if (include(*part)) return false;
  insert(part);
  enlist(part);
  return true;
}

bool MemberContainer::addChildToMainRegion(const PartRef& part, engine::Point onFace) {
  const engine::Point place = toContent(onFace);
  part->translate(place.x, place.y);
  return addMember(part);
}

void MemberContainer::enlist(const PartRef& part) {
  removeMember(*part);
  members_.push_back(part);
  rearrangeMembers();
}

void MemberContainer::removeMember(const CharacterPart& part) {
  std::erase_if(members_, [&](const auto& member) { return member.expired() || member.lock().get() == &part; });
}

bool MemberContainer::include(const CharacterPart& part) const {
  return std::ranges::count(getMembersByKey(part.type), &part) > 0;
}

std::vector<CharacterPart*> MemberContainer::getMembersByKey(std::optional<PartType> type) const {
  std::vector<CharacterPart*> found;
  eachMember([&](CharacterPart& member) {
    if (!type || member.type == type) found.push_back(&member);
  });
  return found;
}

bool MemberContainer::shapeContains(engine::Point content) const {
  return std::ranges::any_of(getMembersByKey(), [&](const CharacterPart* member) {
    return traits(member->type).picksUpFace && member->shapeContains(content);
  });
}

bool MemberContainer::selectToPlay(const std::function<bool(const CharacterPart&)>& filter, std::string_view name,
                                   AnimationOptions options, int track) {
  const auto then = std::exchange(options.onComplete, nullptr);
  engine::skeleton::TrackEntry* longest = nullptr;
  eachMember([&](CharacterPart& member) {
    if (!member.spine() || !filter(member) || !member.spine()->findAnimation(name)) return;
    auto& entry = member.spine()->play(track, name, options);
    if (!longest || entry.animationEnd > longest->animationEnd) longest = &entry;
  });
  if (!longest) return false;
  ++emotions_;
  if (then)
    longest->onComplete = [face = weak<MemberContainer>(), emotion = emotions_, then](auto&) {
      if (const auto members = face.lock(); members && members->emotions_ == emotion) then();
    };
  return true;
}

void MemberContainer::endEmotion() {
  ++emotions_;
  eachMember([](CharacterPart& member) {
    if (member.spine()) member.spine()->resetAnimation(200);
  });
}

void MemberContainer::pause() {
  eachMember([](CharacterPart& member) {
    if (member.spine()) member.spine()->pause();
  });
}

void MemberContainer::resume() {
  eachMember([](CharacterPart& member) {
    if (member.spine()) member.spine()->resume();
  });
}

void MemberContainer::rearrangeMembers() {
  for (const PartType type : DrawConfig::order)
    for (CharacterPart* member : getMembersByKey(type)) member->toFront();
}

}  // namespace app
