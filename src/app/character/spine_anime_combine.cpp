#include "app/character/spine_anime_combine.hpp"

#include "app/character/container_object.hpp"
#include "app/character/draw_config.hpp"
#include "lib/app.hpp"
#include "lib/graphics/images.hpp"

namespace app {

bool SpineAnimeCombine::exists(const std::string& spineName) { return SkeletonFile::exists(skeletonNameOf(spineName)); }

SpineAnimeCombine::SpineAnimeCombine(PartKind kind, PartType partType, const std::string& spineName,
                                     PartOptions options, SurfaceRecords saved)
    : CharacterPart(kind, partType, spineName),
      file_(SkeletonFile::load(skeletonNameOf(spineName))),
      options_(std::move(options)),
      saved_(std::move(saved)) {}

void SpineAnimeCombine::build() {
  const bool mirrored = spineName != file_->name;
  spine_ = add<SpineAnimation>(file_, [this](const auto& slot) { return createImage(slot); }, mirrored);
  spine_->stopUpdate();
  spine_->setPosition(spine_->localBounds().centre() * -1);
}

std::shared_ptr<engine::DisplayObject> SpineAnimeCombine::createImage(const engine::skeleton::Slot& slot) {
  return createSurface(slot, options_);
}

std::shared_ptr<engine::DisplayObject> SpineAnimeCombine::createSurface(const engine::skeleton::Slot& slot,
                                                                        const PartOptions& options) {
  const auto saved = saved_.find(slot.attachment->name);
  return std::make_shared<ContainerObject>(*file_, slot, options, saved == saved_.end() ? nullptr : &saved->second);
}

std::vector<PaperSurface*> SpineAnimeCombine::surfaces() const {
  std::vector<PaperSurface*> surfaces;
  for (engine::DisplayObject* object : spine_->slotObjects())
    if (auto* surface = dynamic_cast<PaperSurface*>(object)) surfaces.push_back(surface);
  return surfaces;
}

lib::Settings SpineAnimeCombine::customData(const PaperSurface& surface) const {
  for (const auto& slot : spine_->skeleton.slots())
    if (slot.attachment && slot.attachment->name == surface.name) return file_->customData(slot);
  return lib::Settings();
}

std::shared_ptr<engine::Shape> SpineAnimeCombine::addThumbnail(const std::string& name) {
  const std::string path = "assets/thumbnails/" + name + "_large.png";
  const auto scale = drawConfig().thumbScale(path);
  if (!scale) return nullptr;
  auto image = lib::app().images->newBorderedImageRect(*this, path, 32);  // the border is room for outline and blur
  image->setScale((spine_->skeleton.flipX ? -1 : 1) / *scale, 1 / *scale);
  image->setPosition(spine_->position() + spine_->localBounds().centre());
  image->toBack();
  return image;
}

}  // namespace app
