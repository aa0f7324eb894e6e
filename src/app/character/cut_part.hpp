#pragma once
// A part of a character that is made of cut pieces: a `CustomGroup` or a `HeadGroup`. The cut page fills it.

#include "app/character/character_part.hpp"
#include "app/character/cutoff_object_free.hpp"

namespace app {

class CutPart : public CharacterPart {
 public:
  /// Adds a piece on top of the others, keeping its place on the screen, and centres the part.
  void addCutoff(const std::shared_ptr<CutoffObjectFree>&);
  /// Adds a piece on top of the others, keeping its position, scale and rotation as they are. It does not centre.
  void addCutoffInLocalPosition(const std::shared_ptr<CutoffObjectFree>&);
  void removeCutoff(CutoffObjectFree&);

  /// Returns the group that holds the pieces: the part itself, or an inner group of a face.
  engine::Group& getCutoffGroup() { return cutoffGroup_ ? *cutoffGroup_ : *this; }
  /// Returns the pieces, the lowest first.
  std::vector<CutoffObjectFree*> pieces() const;
  std::vector<PaperSurface*> surfaces() const override;
  /// Returns the box of its paper in content coordinates, without the room that small pieces have for fingers.
  engine::Bounds shapeBounds() const;

  /// Replaces the pieces by one picture of them, which is drawn many times as fast. It is for a part that will only be
  /// looked at, at its present size or a little larger.
  void mergePieces();

 protected:
  using CharacterPart::CharacterPart;
  SelectedOutline makeSelectedOutline() override;
  /// Returns the corners of all pieces, in content coordinates.
  std::vector<engine::Point> corners() const;

  /// The inner group for the pieces; null when the part holds them itself.
  std::shared_ptr<engine::Group> cutoffGroup_;
};

}  // namespace app
