#pragma once
// The body, a hand or a leg of a role: of the role's skeleton, the slots whose names begin with a prefix.
//
//   auto hand = group.add<SpinePartial>("roles1/princess", std::vector<Partial>{{"handL"}});

#include "app/lib/spine_helper/spine_anime_combine.hpp"

namespace app {

class SpinePartial : public SpineAnimeCombine {
 public:
  /// The first prefix, which must be there, is its type.
  SpinePartial(const std::string& role, std::vector<Partial>, PartOptions = {}, SurfaceRecords saved = {});

  const std::vector<Partial> partials;

 protected:
  std::shared_ptr<engine::DisplayObject> createImage(const engine::skeleton::Slot&) override;
  SelectedOutline makeSelectedOutline() override;
};

}  // namespace app
