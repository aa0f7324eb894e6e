#pragma once
// A drawn head: the face's paper "main", and the members on top. Cheeks, inner ears and other small marks lie on the
// paper as pictures of their own: no new paper, paint or photo covers them, and no finger finds them. It lets its eyes
// blink together and look the same way.

#include "app/character/container_object.hpp"
#include "app/character/member_container.hpp"
#include "app/character/spine_anime_combine.hpp"
#include "lib/core/counter.hpp"

namespace app {

class SpineContainerObject : public SpineAnimeCombine {
 public:
  explicit SpineContainerObject(const std::string& spineName, PartOptions = {}, SurfaceRecords saved = {});

  PaperSurface& main() const { return *main_; }
  /// The origin of the members' group is the middle of `main`.
  MemberContainer* members() override { return members_.get(); }
  engine::DisplayObject* originMain() const override;
  double resizeRatio() const override { return file_->resizeRatio / 0.6; }
  bool shapeContains(engine::Point content) const override;
  void paint(const std::shared_ptr<engine::DisplayObject>& photo) override;
  void setEyeBlinkable(bool blinkable) override { blinkable_ = blinkable; }
  void stareAt(engine::DisplayObject*) override;
  void stareAt(engine::Point content) override;

 protected:
  std::shared_ptr<engine::DisplayObject> createImage(const engine::skeleton::Slot&) override;

 private:
  void steerEyes(double milliseconds);

  ContainerObject* main_;
  std::shared_ptr<MemberContainer> members_;
  std::weak_ptr<engine::DisplayObject> staredTarget_;
  std::optional<engine::Point> staredPoint_;
  bool blinkable_ = false;
  lib::CircularCounter eyeBlinkCounter_{100, 300};
};

}  // namespace app
