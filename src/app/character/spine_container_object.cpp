#include "app/character/spine_container_object.hpp"

#include "app/character/spine_color_eye.hpp"
#include "engine/run.hpp"

namespace app {

SpineContainerObject::SpineContainerObject(const std::string& spineName, PartOptions options, SurfaceRecords saved)
    : SpineAnimeCombine(PartKind::head, PartType::face, spineName, std::move(options), std::move(saved)) {
  build();
  main_ = static_cast<ContainerObject*>(spine()->getChildByName("main"));
  if (!main_) throw engine::Error(spineName + " shows no \"main\"");
  members_ = add<MemberContainer>();
  members_->setMatrix(main_->toContentMatrix());  // the head has no parent yet, so this is in its own coordinates
  own(engine::run().events.listen<engine::FrameEvent>([this](auto& frame) { steerEyes(frame.delta); }));
}

std::shared_ptr<engine::DisplayObject> SpineContainerObject::createImage(const engine::skeleton::Slot& slot) {
  if (file_->customData(slot).value("visible") == "0") return nullptr;
  PartOptions options = options_;
  if (slot.attachment->name != "main") options.noCanvas = options.noShadow = true;
  return createSurface(slot, options);
}

engine::DisplayObject* SpineContainerObject::originMain() const { return main_->view().get(); }

bool SpineContainerObject::shapeContains(engine::Point content) const {
  return CharacterPart::shapeContains(content) || members_->shapeContains(content);
}

void SpineContainerObject::paint(const std::shared_ptr<engine::DisplayObject>& photo) { main_->paint(photo); }

void SpineContainerObject::stareAt(engine::DisplayObject* target) {
  staredTarget_ = target ? target->weak() : std::weak_ptr<engine::DisplayObject>();
  staredPoint_.reset();
}

void SpineContainerObject::stareAt(engine::Point content) {
  staredTarget_.reset();
  staredPoint_ = content;
}

void SpineContainerObject::steerEyes(double milliseconds) {
  engine::Point sum;
  int eyes = 0;
  members_->eachMember([&](CharacterPart& member) {
    if (member.type != PartType::eye) return;
    sum = sum + member.toContent({});
    ++eyes;
  });
  if (eyes == 0) return;

  std::optional<engine::Point> gaze = staredPoint_;
  if (const auto target = staredTarget_.lock(); target && !target->removed()) gaze = target->toContent({});
  if (gaze) gaze = *gaze - sum * (1.0 / eyes);
  const bool blinks = blinkable_ && eyeBlinkCounter_.run(engine::Run::framesIn(milliseconds));
  members_->eachMember([&](CharacterPart& member) {
    if (member.spineType != PartKind::eye) return;
    auto& eye = static_cast<SpineColorEye&>(member);
    eye.setGaze(gaze);
    if (blinks) eye.blink();
  });
}

}  // namespace app
