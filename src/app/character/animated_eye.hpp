#pragma once
// The eye of a drawn part as one that lives under a finger. A skeleton gets it from its slot factory:
//
//   SpineAnimation cyclops(file, [&](const auto& slot) -> std::shared_ptr<engine::DisplayObject> {
//     return slot.attachment->name == "eye" ? std::make_shared<AnimatedEye>(*file, slot, "large/3") : nullptr;
//   });

#include "app/character/eye.hpp"
#include "app/character/skeleton_file.hpp"

namespace app {

class AnimatedEye : public Eye {
 public:
  /// Takes the slot of the eye's white, and the material of which the lids are cut. In a skeleton with several eyes,
  /// the slots' settings pair them: "eye=1,left" is a white, and "eye=2,left" its pupil. Without these, the pupil is
  /// the attachment "eyeball".
  AnimatedEye(const SkeletonFile&, const engine::skeleton::Slot& white, const std::string& material);
};

}  // namespace app
