#include "app/character/animated_eye.hpp"

#include "app/character/draw_config.hpp"
#include "app/painting/material.hpp"

namespace app {
namespace animated_eye {

using engine::skeleton::Slot;

std::string pupilOf(const SkeletonFile& file, const Slot& white) {
  const auto own = file.customData(white).list("eye");
  std::string pupil = "eyeball";
  if (own.size() < 2) return pupil;
  engine::skeleton::Skeleton part(file.data);
  for (const Slot& slot : part.slots()) {
    if (!slot.attachment) continue;
    const auto eye = file.customData(slot).list("eye");
    if (eye.size() > 1 && eye[0] == "2" && eye[1] == own[1]) pupil = slot.attachment->name;
  }
  return pupil;
}

std::shared_ptr<engine::Shape> cutLid(const Slot& white, const std::string& material) {
  const auto& form = *white.attachment;
  auto lid = std::make_shared<Material>(DrawConfig::getTexturePath(material), form.width, form.height);
  lid->setStroke(form.height / 16, {0.23, 0.16, 0.15});  // the line between closed lids
  return lid;
}

}  // namespace animated_eye

AnimatedEye::AnimatedEye(const SkeletonFile& file, const engine::skeleton::Slot& white, const std::string& material)
    : Eye({.eyeBase = file.imagePath(white.attachment->name),
           .eye = file.imagePath(animated_eye::pupilOf(file, white)),
           .tEyelid = animated_eye::cutLid(white, material),
           .bEyelid = animated_eye::cutLid(white, material),
           .wRatio = 1.5,
           .hRatio = 1.5,
           .touchable = true}) {}

}  // namespace app
