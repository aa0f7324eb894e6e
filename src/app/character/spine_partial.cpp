#include "app/character/spine_partial.hpp"

#include <algorithm>

#include "app/character/paper_surface.hpp"

namespace app {

SpinePartial::SpinePartial(const std::string& role, std::vector<Partial> selection, PartOptions options,
                           SurfaceRecords saved)
    : SpineAnimeCombine(PartKind::other, partTypeOfPrefix(selection.at(0).prefix).value(), role, std::move(options),
                        std::move(saved)),
      partials(std::move(selection)) {
  name = prefix();
  build();
}

std::shared_ptr<engine::DisplayObject> SpinePartial::createImage(const engine::skeleton::Slot& slot) {
  const std::string slotName = file_->customData(slot).name();
  const auto match = std::ranges::find_if(partials, [&](const Partial& p) { return slotName.starts_with(p.prefix); });
  return match != partials.end() && match->drawn ? SpineAnimeCombine::createImage(slot) : nullptr;
}

void SpinePartial::eachPart(const std::function<void(PaperSurface&)>& visit) const {
  for (PaperSurface* surface : surfaces())
    if (!customData(*surface).isOn("fixed")) visit(*surface);
}

CharacterPart::SelectedOutline SpinePartial::makeSelectedOutline() {
  return {.image = addThumbnail(spineName + "/" + prefix()), .blur = 2};
}

}  // namespace app
