#include "app/character/spine_color_eye.hpp"

#include <algorithm>

#include "app/character/paper_surface.hpp"
#include "engine/run.hpp"
#include "lib/app.hpp"
#include "lib/graphics/images.hpp"
#include "lib/math/geometry.hpp"

namespace app {
namespace spine_color_eye {

constexpr double smallestTouch = 150;
constexpr double deadZone = 60;                   // the eyes look ahead while the target is nearer than this
constexpr double radiusX = 65, radiusY = 50;      // how far the gaze pulls the eyeball
constexpr double stareSpeed = 7, restSpeed = 15;  // shares of the remaining way in a second

PartOptions forEyes(PartOptions options) {
  options.noCanvas = true;
  options.noShadow |= options.noEyeShadow;
  return options;
}

}  // namespace spine_color_eye

SpineColorEye::SpineColorEye(const std::string& spineName, PartOptions options)
    : SpineAnimeCombine(PartKind::eye, PartType::eye, spineName, spine_color_eye::forEyes(std::move(options)), {}) {
  using spine_color_eye::smallestTouch;
  build();
  eyeball_ = spine()->skeleton.findBone("eyeball");
  eyewhite_ = spine()->skeleton.findBone("eye");
  if (!eyeball_ || !eyewhite_) throw engine::Error(file_->name + ": eye or eyeball missing!!!");
  sizeAtRest_ = {width(), height()};
  touchProxy_ = add<engine::Rectangle>(0, 0, std::max(width(), smallestTouch), std::max(height(), smallestTouch));
  touchProxy_->setVisible(false);
  touchProxy_->setHitTestable(true);
  spine()->onUpdate = [this](double milliseconds) { moveEyeball(milliseconds / 1000); };
  spine()->startUpdate();
}

std::shared_ptr<engine::DisplayObject> SpineColorEye::createImage(const engine::skeleton::Slot& slot) {
  const auto& region = *slot.attachment;
  if (region.name == "eye") {
    auto surface = SpineAnimeCombine::createImage(slot);
    white_ = static_cast<PaperSurface&>(*surface).view();
    return surface;
  }
  const std::string thumb = file_->thumbPath(region.name);
  const bool small = options_.useThumb && lib::app().images->getImageInfo(thumb);
  auto piece = std::make_shared<engine::Group>();
  if (const auto picture = engine::run().textures->load(small ? thumb : file_->imagePath(region.name)))
    piece->insert(makeShape(region, picture));
  if (region.name.find("eyeball") != std::string::npos) {
    piece->cutTo(white_);
    piece->setBoxless(true);
  }
  return piece;
}

engine::Bounds SpineColorEye::storedBounds() {
  return engine::Bounds::around(touchProxy_->position(), {2 * sizeAtRest_.width, 2 * sizeAtRest_.height});
}

engine::Bounds SpineColorEye::getBounds() const {
  const engine::Bounds box = contentBounds();
  return engine::Bounds::around(box.centre(), {0.4 * box.width(), 0.4 * box.height()});
}

void SpineColorEye::dealWithShadow() {
  const auto* playing = spine()->state.current(0);
  if (playing && playing->animation->name == "blink")
    hideShadow();
  else
    showShadow();
}

void SpineColorEye::blink() {
  const auto* playing = spine()->state.current(0);
  if (!playing || playing->animation->name == "blink") spine()->checkPlay(0, "blink", {.timeScale = 1.5});
}

void SpineColorEye::generateAnimation(const std::string& name, const std::vector<engine::skeleton::Frame>& frames) {
  using namespace spine_color_eye;
  const engine::Point offset = eyeball_->world.apply({}) - eyewhite_->world.apply({});
  const engine::skeleton::FrameOptions options{
      .flipX = spine()->skeleton.flipX,
      .bound = {{.bone = file_->data->boneIndex("eyeball"), .radius = (radiusX + radiusY) / 2, .offset = offset}}};
  spine()->addAnimation(engine::skeleton::generateAnimation(*file_->data, name, frames, options));
}

void SpineColorEye::moveEyeball(double seconds) {
  using namespace spine_color_eye;
  auto& skeleton = spine()->skeleton;
  auto& pose = eyeball_->pose;
  engine::Point goal{eyeball_->setup.x, eyeball_->setup.y};
  if (gaze_) {
    const double distance = lib::length(*gaze_);
    const engine::Point direction = distance > deadZone ? *gaze_ * (1 / distance) : engine::Point{};
    // The middle of the white pulls against the gaze.
    const engine::Point offset = eyewhite_->world.apply({}) - eyeball_->world.apply({});
    goal = goal + engine::Point{(direction.x * radiusX + offset.x) * (skeleton.flipX ? -1 : 1),
                                -(direction.y * radiusY + offset.y)};
  }
  const engine::Point way = goal - engine::Point{pose.x, pose.y};
  if (lib::length(way) < 0.01) return;
  // With that pull, more than half of the way in one slow frame would overshoot.
  const double share = gaze_ ? std::min(stareSpeed * seconds, 0.5) : std::min(restSpeed * seconds, 1.0);
  pose.x += way.x * share;
  pose.y += way.y * share;
  skeleton.updateWorld();
}

}  // namespace app
