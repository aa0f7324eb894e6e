#pragma once
// A part of a character that is made of cut pieces: a `CustomGroup` or a `HeadGroup`. What the cut page fills.

#include "app/lib/spine_helper/character_part.hpp"
#include "app/lib/spine_helper/cutoff_object_free.hpp"

namespace app {

class CutPart : public CharacterPart {
 public:
  /// On top of the others. It stays where it is on the screen, and the part's origin moves to the middle of all.
  void addCutoff(const std::shared_ptr<CutoffObjectFree>&);
  /// On top of the others. It keeps its own place, scale and rotation, which now count in here.
  void addCutoffInLocalPosition(const std::shared_ptr<CutoffObjectFree>&);
  void removeCutoff(CutoffObjectFree&);

  /// The parent of the pieces.
  engine::Group& getCutoffGroup() { return cutoffGroup_ ? *cutoffGroup_ : *this; }
  /// The lowest first.
  std::vector<CutoffObjectFree*> pieces() const;
  std::vector<PaperSurface*> surfaces() const override;

 protected:
  using CharacterPart::CharacterPart;
  SelectedOutline makeSelectedOutline() override;

  /// What holds the pieces when the part does not hold them itself.
  std::shared_ptr<engine::Group> cutoffGroup_;
};

}  // namespace app
