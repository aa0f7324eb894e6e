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

const Partial* SpinePartial::find(std::string_view name) const {
  const auto match = std::ranges::find_if(partials, [&](const Partial& p) { return name.starts_with(p.prefix); });
  return match == partials.end() ? nullptr : &*match;
}

std::shared_ptr<engine::DisplayObject> SpinePartial::createImage(const engine::skeleton::Slot& slot) {
  const lib::Settings settings = file_->customData(slot);
  const Partial* selected = find(settings.name());
  if (!(selected && selected->drawn) && !(options_.renderFixed && settings.isOn("fixed"))) return nullptr;
  if (!options_.isVirtual) return SpineAnimeCombine::createImage(slot);
  auto frame = std::make_shared<engine::Rectangle>(0, 0, slot.attachment->width, slot.attachment->height);
  frame->setVisible(false);
  return frame;
}

std::vector<engine::skeleton::Bone*> SpinePartial::bones() const {
  std::vector<engine::skeleton::Bone*> selected;
  for (auto& bone : spine()->skeleton.bones())
    if (find(bone.data->name)) selected.push_back(&bone);
  return selected;
}

void SpinePartial::setSpineScale(double scale) {
  auto* joint = spine()->skeleton.findBone(prefix());
  if (!joint) return;
  joint->setup.scaleX = joint->setup.scaleY = scale;
  joint->pose = joint->setup;
  spine()->updateNow(0);
}

void SpinePartial::eachPart(const std::function<void(PaperSurface&)>& visit) const {
  for (PaperSurface* surface : surfaces())
    if (!customData(*surface).isOn("fixed")) visit(*surface);
}

CharacterPart::SelectedOutline SpinePartial::makeSelectedOutline() {
  return {.image = addThumbnail(spineName + "/" + prefix()), .blur = 2};
}

}  // namespace app
