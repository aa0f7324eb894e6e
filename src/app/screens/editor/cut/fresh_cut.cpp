#include "app/screens/editor/cut/fresh_cut.hpp"

#include "app/character/draw_config.hpp"
#include "lib/app.hpp"

namespace app {
namespace fresh_cut {

/// Returns how far an eye or an eyebrow stands from the middle of the head.
double eyeOffset(double width, double headWidth) {
  if (width > 2 * headWidth) return 8;
  if (width > headWidth) return 0.2 * headWidth;
  return (width > headWidth / 2 ? 0.4 : 0.8) * width;
}

engine::Point placeOf(const CharacterPart& part, double side, const CharacterPart* head) {
  const engine::Point middle{lib::app().screen.cx, lib::app().screen.cy};
  switch (part.type) {
    case PartType::face:
      return part.toContent({});
    case PartType::body:
      return middle;
    case PartType::hand:
    case PartType::leg:
      return middle + engine::Point{side * (part.contentWidth() / 2 + 64), 0};
    case PartType::eye:
    case PartType::eyebrow:
      return head->toContent({}) + engine::Point{side * eyeOffset(part.contentWidth(), head->contentWidth()), 0};
    default:
      return head->toContent({});
  }
}

}  // namespace fresh_cut

void placeFreshCut(CharacterPart& part, bool isTwin, const CharacterPart* head) {
  part.centering();
  part.setScale(DrawConfig::getCustomComponentScaleValue({part.width(), part.height()}, part.type));
  part.setPosition(part.parent()->toLocal(fresh_cut::placeOf(part, isTwin ? 1 : -1, head)));
}

}  // namespace app
