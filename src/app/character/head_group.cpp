#include "app/character/head_group.hpp"

namespace app {

HeadGroup::HeadGroup() : CutPart(PartKind::headGroup, PartType::face, "headGroup/custom") {
  cutoffGroup_ = add<engine::Group>();
  othersGroup_ = add<MemberContainer>();
}

void HeadGroup::fromData(const CutFaceData& data) {
  cutoffGroup_->setPosition(data.cutoffGroup);
  othersGroup_->setPosition(data.othersGroup);
}

bool HeadGroup::shapeContains(engine::Point content) const {
  return CutPart::shapeContains(content) || othersGroup_->shapeContains(content);
}

}  // namespace app
