#pragma once
// A face that the child cut out of paper, in place of a drawn one: its pieces, and over them its members.
//
//   face->addCutoff(piece);
//   face->members()->addMember(eye);

#include "app/character/cut_part.hpp"
#include "app/character/member_container.hpp"

namespace app {

class HeadGroup : public CutPart {
 public:
  HeadGroup();

  /// Get and set the positions of the two inner groups, as a document stores them.
  CutFaceData toData() const { return {cutoffGroup_->position(), othersGroup_->position()}; }
  void fromData(const CutFaceData&);

  bool shapeContains(engine::Point content) const override;
  MemberContainer* members() override { return othersGroup_.get(); }
  engine::DisplayObject* originMain() const override { return cutoffGroup_.get(); }
  double resizeRatio() const override { return 0.6; }

 private:
  std::shared_ptr<MemberContainer> othersGroup_;
};

}  // namespace app
