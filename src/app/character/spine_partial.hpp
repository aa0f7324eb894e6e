#pragma once
// A body, hand or leg of a role: those slots of the role's skeleton whose names begin with "body", "handL" and so on.
//
//   auto hand = group.add<SpinePartial>("roles1/princess", std::vector<Partial>{{"handL"}});

#include <functional>

#include "app/character/spine_anime_combine.hpp"

namespace app {

class SpinePartial : public SpineAnimeCombine {
 public:
  /// The first prefix tells its type. Throws when that is missing or none that `partTypeOfPrefix` knows.
  SpinePartial(const std::string& role, std::vector<Partial>, PartOptions = {}, SurfaceRecords saved = {});

  const std::vector<Partial> partials;
  /// "body", "handL", "handR", "legL" or "legR", and the bone at which the part turns has the same name. A stranger's
  /// work may also take both hands as one part, "hand".
  const std::string& prefix() const { return partials.front().prefix; }
  /// Returns the bones whose names begin with a prefix. Those below the bone at which the part turns are its own
  /// joints.
  std::vector<engine::skeleton::Bone*> bones() const;
  /// Sizes it from the bone at which it turns, so that an arm stays at its shoulder. Its own scale comes on top,
  /// and stays free for whoever animates it.
  void setSpineScale(double);
  /// Visits its surfaces but for those whose slots have the setting "fixed=1".
  void eachPart(const std::function<void(PaperSurface&)>& visit) const;

 protected:
  std::shared_ptr<engine::DisplayObject> createImage(const engine::skeleton::Slot&) override;
  SelectedOutline makeSelectedOutline() override;

 private:
  /// Returns the first selection that a name belongs to, or null.
  const Partial* find(std::string_view name) const;
};

}  // namespace app
