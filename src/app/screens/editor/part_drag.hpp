#pragma once
// Fingers on parts. A part lifts, follows its finger and turns pale where it may not stay; at the release it lands or
// vanishes. Any number of parts can be dragged at once, each by one finger. What may be picked up and what becomes of a
// dropped part is up to a `DropZone`. A new part also vanishes when the character has no room for it.

#include <vector>

#include "app/screens/editor/part_scaling.hpp"
#include "app/screens/editor/role_manager.hpp"
#include "engine/touch/touch.hpp"

namespace app {

class DropZone {
 public:
  virtual ~DropZone() = default;
  /// Whether a finger may take this part of the character now.
  virtual bool canPickUp(const CharacterPart&) const = 0;
  /// Whether the part would stay if it were dropped where it is. It may be an icon.
  virtual bool canStay(const CharacterPart&) const = 0;
  /// Takes a real part that can stay, at its resting scale, and plays its sound. `moved` is false after a mere tap.
  virtual void drop(const PartRef&, bool moved) = 0;
};

class PartDrag {
 public:
  PartDrag(lib::Context& scene, RoleManager& roleMgr, PartScaling& scaling)
      : scene_(scene), roleMgr_(roleMgr), scaling_(scaling) {}

  /// Lets fingers drag a part of the character, for as long as it exists.
  void makeDraggable(CharacterPart&, DropZone&);
  /// Hands a new part the finger that pulled it out of a list. It grows out of a cell of size `cell`.
  void pullOut(CharacterPart&, DropZone&, const engine::TouchEvent&, engine::Size cell);

  bool isDragging() const;
  /// While it is off, parts leave every touch to their surfaces and to what lies below them.
  void setEnabled(bool enabled) { enabled_ = enabled; }

 private:
  bool touch(CharacterPart&, DropZone&, const engine::TouchEvent&);
  void begin(CharacterPart&, const engine::TouchEvent&, double fromSize);
  void end(PartRef, DropZone&, bool cancelled);
  void throwAway(CharacterPart&, double swelling);
  void stareAt(CharacterPart*);

  lib::Context& scene_;
  RoleManager& roleMgr_;
  PartScaling& scaling_;
  std::vector<std::weak_ptr<CharacterPart>> held_;
  bool enabled_ = true;
};

}  // namespace app
