/*
 * Switches the canvases of a character's parts between painting, filling with paper and neither.
 * Each mode starts by stopping the last one, which drops its listeners; without that, repeated
 * calls would pile them up and sounds and fills would run twice.
 */
#include "app/screens/editor/color/colorist.hpp"

#include "app/character/member_container.hpp"
#include "app/screens/editor/editor_sounds.hpp"

namespace app {

std::vector<PaperSurface*> Colorist::surfaces() const {
  std::vector<PaperSurface*> all;
  const auto collect = [&all](const CharacterPart& part) {
    // Callers use the canvas unchecked, so surfaces without one are left out here.
    for (PaperSurface* surface : part.surfaces())
      if (surface->canvas()) all.push_back(surface);
  };
  for (const PartRef& part : partsIn(*role_)) {
    collect(*part);
    if (part->members()) part->members()->eachMember(collect);
  }
  return all;
}

void Colorist::prepareToDraw() {
  stop();
  // Passes the squared step length: dx 3 and dy 4 give 25.
  const auto moved = [this](Draw& step) { editorSounds(ctx_).paint(step.dx * step.dx + step.dy * step.dy); };
  for (PaperSurface* surface : surfaces()) {
    MaskedCanvas& canvas = *surface->canvas();
    const auto released = [this, &canvas](DrawRelease&) {
      editorSounds(ctx_).stopPaint();
      // A release on one canvas drops the hand on the others too.
      for (PaperSurface* other : surfaces())
        if (other->canvas().get() != &canvas) other->canvas()->dropHand();
    };
    canvas.setBrush(brush_);
    canvas.setDrawable(true);
    listening_.emplace_back(canvas.listen<Draw>(moved));
    listening_.emplace_back(canvas.listen<DrawRelease>(released));
  }
}

void Colorist::prepareToMaterial() {
  stop();
  for (PaperSurface* surface : surfaces())
    listening_.emplace_back(
        surface->prepareToFill([this](PaperSurface& touched) { touched.changeMaterial(selectedMaterial_); }));
}

void Colorist::stop() {
  for (PaperSurface* surface : surfaces()) surface->canvas()->setDrawable(false);
  listening_.clear();
}

}  // namespace app
