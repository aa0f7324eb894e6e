#include "app/screens/editor/fresh_part.hpp"

#include <set>

#include "app/character/draw_config.hpp"
#include "app/character/spine_color_eye.hpp"
#include "app/character/spine_color_object.hpp"
#include "app/character/spine_container_object.hpp"
#include "app/character/spine_partial.hpp"
#include "engine/run.hpp"
#include "lib/app.hpp"
#include "lib/graphics/display_ext.hpp"
#include "lib/graphics/images.hpp"

namespace app {
namespace fresh_part {

bool hasOwnScale(PartType type) { return type == PartType::eye || type == PartType::mouth; }

engine::Size sizeOf(const engine::DisplayObject& object) { return {object.width(), object.height()}; }

PartRef createPart(const PartChoice& choice) {
  const PartOptions options{.useThumb = drawConfig().useSmallSizeImage};
  if (choice.type == PartType::face) return std::make_shared<SpineContainerObject>(choice.spineName, options);
  if (choice.type == PartType::eye) return std::make_shared<SpineColorEye>(choice.spineName);
  if (traits(choice.type).isMember) return std::make_shared<SpineColorObject>(choice.spineName, options);
  return std::make_shared<SpinePartial>(choice.spineName, std::vector<Partial>{{choice.prefix}}, options);
}

std::set<std::string> pictureFiles(const PartChoice& choice) {
  const auto file = SkeletonFile::load(skeletonNameOf(choice.spineName));
  engine::skeleton::Skeleton skeleton(file->data);
  std::set<std::string> files;
  for (const auto& slot : skeleton.slots()) {
    if (!slot.attachment || !slot.attachment->name.starts_with(choice.prefix)) continue;
    files.insert(file->thumbPath(slot.attachment->name));
    if (!drawConfig().useSmallSizeImage) files.insert(file->imagePath(slot.attachment->name));
  }
  return files;
}

}  // namespace fresh_part

PartIcon::PartIcon(PartChoice choice, double thumbScale)
    : CharacterPart(PartKind::other, choice.type, choice.spineName),
      choice_(std::move(choice)),
      thumbScale_(thumbScale) {
  addPicture(0);
  for (const std::string& file : fresh_part::pictureFiles(choice_))
    pictures_.push_back(engine::run().textures->load(file));
}

std::shared_ptr<engine::Shape> PartIcon::addPicture(double border) {
  auto picture = lib::app().images->newBorderedImageRect(*this, choice_.largeThumbnail(), border);
  picture->setScale((choice_.mirrored() ? -1 : 1) / thumbScale_, 1 / thumbScale_);
  return picture;
}

CharacterPart::SelectedOutline PartIcon::makeSelectedOutline() {
  const auto shadow = addPicture(32);  // room for the blur
  shadow->toBack();
  return {shadow};
}

PartRef PartIcon::becomeReal() {
  const PartRef part = fresh_part::createPart(choice_);
  parent()->insert(part);
  part->setPosition(position());
  part->setScale(xScale(), yScale());
  part->setDropShadowVisible(true);  // while the icon still holds the picture for it
  remove();
  return part;
}

PartRef newDragItem(const PartChoice& choice, const engine::Group& role, const CharacterPart* head) {
  const auto thumbScale = drawConfig().thumbScale(choice.largeThumbnail());
  const PartRef item = thumbScale && !fresh_part::hasOwnScale(choice.type)
                           ? std::make_shared<PartIcon>(choice, *thumbScale)
                           : fresh_part::createPart(choice);
  if (traits(choice.type).isMember)
    item->setScale(memberScale(*item, *head) * lib::getWorldScale(*head).x);
  else if (!item->isFace())
    item->setScale(bodyPartScale(*item) * role.xScale());
  return item;
}

engine::Point chinOf(const CharacterPart& head) {
  const engine::Bounds face = head.originMain()->contentBounds();
  return {face.centre().x, face.yMax};
}

double headBuildScale(const CharacterPart& head) {
  if (head.spineType != PartKind::headGroup) return 1;
  return DrawConfig::getCustomComponentScaleValue(fresh_part::sizeOf(*head.originMain()), PartType::face);
}

double headCombineScale(const CharacterPart& head) {
  return drawConfig().headScaleOnBody(fresh_part::sizeOf(*head.originMain()));
}

double memberScale(const CharacterPart& member, const CharacterPart& head) {
  using namespace fresh_part;
  double onScreen = DrawConfig::psdScale * head.resizeRatio();  // while the face is built
  if (member.spineType == PartKind::customGroup) {
    // Horns and glasses are cut while the head stands smaller.
    onScreen = DrawConfig::getCustomComponentScaleValue(sizeOf(member), member.type) /
               (isAttachment(member.type) ? DrawConfig::headAttachRatio : 1);
  } else if (hasOwnScale(member.type)) {
    onScreen = head.resizeRatio() * dynamic_cast<const SpineAnimeCombine&>(member).getRoleConfigBykey("scale");
  }
  return onScreen / headBuildScale(head);
}

double bodyPartScale(const CharacterPart& part) {
  if (part.spineType != PartKind::customGroup) return drawConfig().roleScale;
  return DrawConfig::getCustomComponentScaleValue(fresh_part::sizeOf(part), part.type);
}

}  // namespace app
