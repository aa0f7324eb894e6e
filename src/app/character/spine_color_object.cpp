#include "app/character/spine_color_object.hpp"

namespace app {

SpineColorObject::SpineColorObject(const std::string& spineName, PartOptions options, SurfaceRecords saved)
    : SpineAnimeCombine(PartKind::headComponent, partTypeNamed(spineName).value(), spineName, std::move(options),
                        std::move(saved)) {
  build();
  if (type == PartType::mouth) spine()->startUpdate();
}

void SpineColorObject::setDragAlpha(double alpha) {
  const auto& thumbnail = selectedOutline();
  if (type != PartType::mouth || !thumbnail) return setAlpha(alpha);
  spine()->setVisible(alpha == 1);
  thumbnail->setAlpha(alpha);
  if (alpha != 1) {
    thumbnail->setEffect("");
    thumbnail->setVisible(true);
  } else if (!thumbnail->effect()) {
    setDropShadowVisible(true);
  }
}

}  // namespace app
