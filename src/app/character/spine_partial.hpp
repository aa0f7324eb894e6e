#pragma once
// The body, a hand or a leg of a role: of the role's skeleton, the slots whose names begin with a prefix.
//
//   auto hand = group.add<SpinePartial>("roles1/princess", std::vector<Partial>{{"handL"}});

#include "app/character/spine_anime_combine.hpp"

namespace app {

class SpinePartial : public SpineAnimeCombine {
 public:
  /// The first prefix tells its type. Throws when that is missing or none that `partTypeOfPrefix` knows.
  SpinePartial(const std::string& role, std::vector<Partial>, PartOptions = {}, SurfaceRecords saved = {});

  const std::vector<Partial> partials;
  /// "body", "handL", "handR", "legL" or "legR". The bone at which the part turns has the same name.
  const std::string& prefix() const { return partials.front().prefix; }

 protected:
  std::shared_ptr<engine::DisplayObject> createImage(const engine::skeleton::Slot&) override;
  SelectedOutline makeSelectedOutline() override;
};

}  // namespace app
