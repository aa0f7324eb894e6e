#pragma once
// The character under construction: the role group with its head, body and limbs. Face parts are members of the head.

#include <vector>

#include "app/screens/editor/fresh_part.hpp"
#include "lib/context.hpp"
#include "lib/core/callback.hpp"

namespace app {

class RoleManager {
 public:
  /// Parts that are thrown away shrink and fade in `scraps`, a group above the character.
  RoleManager(lib::Context& scene, std::shared_ptr<engine::Group> roleGroup, std::shared_ptr<engine::Group> scraps);

  /// The role group. It holds nothing but parts.
  const std::shared_ptr<engine::Group> role;
  /// A part has come or gone.
  lib::Callback<> onChange;

  /// Returns the drawn head or the cut face, or null until one is placed.
  const PartRef& head() const { return head_; }
  /// Returns the children of the role group, the lowest first.
  std::vector<PartRef> parts() const { return partsIn(*role); }
  /// Whether it stands in the role group or is a member of the head.
  bool holds(const CharacterPart&) const;
  /// Whether the character, with these new parts as well, could be saved and loaded again without any loss.
  bool hasRoomFor(const std::vector<PartRef>& newParts) const;

  // Each of these takes a part from any group and leaves it where it is on the screen.
  /// Makes a face the head, and throws the previous head away.
  void setHead(const PartRef&);
  /// Puts a face part on the head. Returns false when it was one too many, and the oldest of its type had to go.
  bool addMember(const PartRef&);
  /// Puts a body or a limb on top of its kind: limbs lie behind the body, and the head lies over both. Returns false
  /// when it was one too many, and the one dropped least recently had to go.
  bool addBodyPart(const PartRef&);
  /// Takes over the parts of a saved character in their order. The last face among them becomes the head.
  void adopt(const std::vector<PartRef>&);
  /// Throws a part away, whether it belongs to the character or not. It counts no longer, and is gone soon after.
  void abandon(CharacterPart&);

  /// Fades everything but the head in or out. A `time` of 0 ms does it at once.
  void setTorsoVisible(bool visible, double time);
  /// Whether the head has enough eyes and mouths for the next step. False without a head.
  bool checkFaceComplete() const { return head_ && hasEnough(PartType::eye) && hasEnough(PartType::mouth); }
  /// Whether the character has enough bodies to be finished.
  bool checkComplete() const { return hasEnough(PartType::body); }

 private:
  /// Returns the parts of one type, also those on the head.
  std::vector<PartRef> partsOf(PartType) const;
  bool hasEnough(PartType) const;

  lib::Context& scene_;
  const std::shared_ptr<engine::Group> scraps_;
  PartRef head_;
};

}  // namespace app
