#include "app/character/spine_color_object.hpp"

namespace app {

SpineColorObject::SpineColorObject(const std::string& spineName, PartOptions options, SurfaceRecords saved)
    : SpineAnimeCombine(PartKind::headComponent, partTypeNamed(spineName).value(), spineName, std::move(options),
                        std::move(saved)) {
  build();
  if (type == PartType::mouth) spine()->startUpdate();
}

void SpineColorObject::setDragAlpha(double alpha) {
  if (type != PartType::mouth || !selectedOutline()) return SpineAnimeCombine::setDragAlpha(alpha);
  spine()->setVisible(alpha == 1);
  layOnPaper(alpha < 1, alpha);
}

}  // namespace app
