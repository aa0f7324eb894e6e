#include "app/screens/editor/role_manager.hpp"

#include "app/character/character_writer.hpp"
#include "app/character/member_container.hpp"
#include "app/screens/editor/placement_rules.hpp"
#include "engine/run.hpp"
#include "lib/graphics/display_ext.hpp"
#include "lib/touch/touch_manager.hpp"

namespace app {

RoleManager::RoleManager(lib::Context& scene, std::shared_ptr<engine::Group> roleGroup,
                         std::shared_ptr<engine::Group> scraps)
    : role(std::move(roleGroup)), scene_(scene), scraps_(std::move(scraps)) {
  role->name = "roleGroup";
}

std::vector<PartRef> RoleManager::partsOf(PartType type) const {
  auto found = parts();
  if (head_) head_->members()->eachMember([&](CharacterPart& member) { found.push_back(member.ref<CharacterPart>()); });
  std::erase_if(found, [&](const PartRef& part) { return part->type != type; });
  return found;
}

bool RoleManager::holds(const CharacterPart& part) const {
  return part.parent() == role.get() || (head_ && part.parent() == head_->members());
}

bool RoleManager::hasRoomFor(const std::vector<PartRef>& newParts) const {
  auto all = parts();
  all.insert(all.end(), newParts.begin(), newParts.end());
  return fitsBudget(all);
}

void RoleManager::setHead(const PartRef& head) {
  if (head_ && head_ != head) abandon(*head_);
  head_ = head;
  lib::changeParent(*head, *role);
  onChange();
}

bool RoleManager::addMember(const PartRef& part) {
  MemberContainer& members = *head_->members();
  const bool isNew = members.addMember(part);
  const bool fits = !isNew || checkQuantity(part->type, members.getMembersCount(part->type));
  if (!fits) abandon(*members.getMembersByKey(part->type).front());
  onChange();
  return fits;
}

bool RoleManager::addBodyPart(const PartRef& part) {
  lib::changeParent(*part, *role);
  for (const PartRef& body : partsOf(PartType::body)) body->toFront();
  if (head_) head_->toFront();

  const auto family = partsOf(part->type);
  const bool fits = checkQuantity(part->type, static_cast<int>(family.size()));
  if (!fits) abandon(*family.front());
  onChange();
  return fits;
}

void RoleManager::adopt(const std::vector<PartRef>& saved) {
  for (const PartRef& part : saved) {
    lib::changeParent(*part, *role);
    if (part->isFace()) head_ = part;
  }
  onChange();
}

void RoleManager::abandon(CharacterPart& part) {
  const PartRef kept = part.ref<CharacterPart>();
  if (kept == head_) head_.reset();
  part.data<lib::Grip>().release();
  lib::removeAllEvent(part);
  engine::run().tweens->cancel(part);
  lib::changeParent(part, *scraps_);
  scene_.transMgr.to(part, {.time = 220,
                            .easing = engine::Easing::inCubic,
                            .xScale = 0.1 * part.xScale(),
                            .yScale = 0.1 * part.yScale(),
                            .rotation = part.rotation() + 25,
                            .alpha = 0,
                            .onComplete = [](engine::DisplayObject& scrap) { scrap.remove(); }});
  onChange();
}

void RoleManager::setTorsoVisible(bool visible, double time) {
  for (const PartRef& part : parts()) {
    if (part == head_) continue;
    const double alpha = visible ? 1 : 0;
    scene_.transMgr.cancel(*part);
    if (time > 0)
      scene_.transMgr.to(*part, {.time = time, .alpha = alpha});
    else
      part->setAlpha(alpha);
  }
}

bool RoleManager::hasEnough(PartType type) const {
  return app::checkComplete(type, static_cast<int>(partsOf(type).size()));
}

}  // namespace app
