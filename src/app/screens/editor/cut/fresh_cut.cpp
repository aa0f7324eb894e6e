#include "app/screens/editor/cut/fresh_cut.hpp"

#include <algorithm>

#include "app/character/draw_config.hpp"
#include "app/screens/editor/fresh_part.hpp"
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
  const double halfWidth = part.contentWidth() / 2, halfHeight = part.contentHeight() / 2;
  constexpr double behindChin = 20;             // a body that the head does not touch would look lost
  constexpr double shoulders = 40, hips = 200;  // below the chin
  switch (part.type) {
    case PartType::face:
      return part.toContent({});
    case PartType::body:
      return chinOf(*head) + engine::Point{0, halfHeight - behindChin};
    case PartType::hand:
    case PartType::leg:
      return chinOf(*head) +
             engine::Point{side * (halfWidth + 64), halfHeight + (part.type == PartType::hand ? shoulders : hips)};
    case PartType::eye:
    case PartType::eyebrow:
      return head->toContent({}) + engine::Point{side * eyeOffset(part.contentWidth(), head->contentWidth()), 0};
    case PartType::hair:
    case PartType::horn:
    case PartType::beard: {
      const engine::Bounds face = head->originMain()->contentBounds();
      const double overlap = 0.25 * face.height();  // the eyes lie below hair, and must stay in sight
      if (part.type == PartType::beard) return {face.centre().x, face.yMax - overlap + halfHeight};
      return {face.centre().x, std::max(face.yMin + overlap - halfHeight, lib::app().screen.t + halfHeight)};
    }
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
