/*
 * Covers the screen with one curtain during a scene change and uncovers it afterwards. start()
 * puts the curtain on the stage and closes its iris, then runs the change from a timer; destroy(),
 * called by the new scene, opens it and runs the waiting callbacks once it is removed. The stage
 * owns the curtain, while a weak pointer shared through the app lets later calls find it. The snow
 * pauses at the start and resumes when the curtain leaves.
 */
#include "app/screens/loading.hpp"

#include "app/layout/layout_loader.hpp"
#include "app/screens/my_scene.hpp"
#include "app/screens/overlays.hpp"
#include "engine/graphics/texture.hpp"
#include "engine/run.hpp"
#include "engine/time/timers.hpp"
#include "lib/app.hpp"
#include "lib/graphics/shader.hpp"
#include "lib/time/transition_manager.hpp"
#include "lib/touch/touch_manager.hpp"

namespace app {
namespace {

constexpr double irisOpen = 1, irisClosed = -0.01, irisTime = 400;

/// Returns the curtain's picture. It is square, so that the iris is round.
engine::TextureRef paintCurtain(const lib::ScreenBox& screen) {
  // The longer side counts, with 40 to spare: a screen of 1334 by 750 gives a square of 1374.
  const double side = std::max(screen.rw, screen.rh) + 40;
  const auto texture = engine::run().textures->makeCanvas(side, side, 0.75);
  const auto wall = LayoutLoader::createLayoutNode("loading");
  // Moves the middle of the layout to the origin, about which the picture is drawn.
  wall->setPosition(engine::Point{} - wall->localBounds().centre());
  texture->draw(wall);
  return texture;
}

struct PreparedCurtain {
  engine::TextureRef picture;
};

/// The curtain is clipped to the screen box, so that the bands beside a notch stay black.
class Curtain : public engine::Container {
 public:
  explicit Curtain(const lib::ScreenBox& screen) : Container(screen.rw, screen.rh) {
    name = "curtain";
    setPosition(screen.cx, screen.cy);
    // If the change of scene fails, no new scene will open the curtain, so it opens by itself. The
    // empty callback is not queued.
    stranded_ = engine::run().events.listen<SceneChangeFailed>(guard([this](auto&) { open({}); }));

    const engine::TextureRef& prepared = lib::app().shared<PreparedCurtain>().picture;
    iris_ = add<engine::Image>(prepared ? prepared : paintCurtain(screen));
    lib::shader::apply(*iris_, lib::shader::filters::hole, {{"radius", irisOpen}});
  }

  void close() { moveIris(irisClosed, {}); }

  void open(std::function<void()> onGone) {
    if (onGone) onGone_.push_back(std::move(onGone));
    // Only the first call starts the movement. Later ones just leave their callback in the queue,
    // and all are run together in leave().
    if (std::exchange(opening_, true)) return;
    moveIris(irisOpen, [this](auto&) { leave(); });
  }

 private:
  void moveIris(double radius, std::function<void(DisplayObject&)> then) {
    // Opening may begin while the iris is still closing, and two tweens must not fight over one
    // radius.
    transMgr_.cancelAll();
    transMgr_.to(*iris_, {.time = irisTime, .effect = {{"radius", radius}}, .onComplete = std::move(then)});
  }

  void leave() {
    // The callbacks are moved out first, because the curtain may be destroyed once it is off the
    // stage. No member may be used after remove(). Each callback is protected, so that one that
    // throws does not stop the next.
    const auto waiting = std::move(onGone_);
    remove();
    if (const auto& snow = overlays().noise) snow->resume();
    for (const auto& callback : waiting) engine::protect(callback);
  }

  lib::TransitionManager transMgr_;
  engine::ScopedSubscription stranded_;
  std::shared_ptr<engine::Image> iris_;
  std::vector<std::function<void()>> onGone_;
  bool opening_ = false;
};

struct StandingCurtain {
  std::weak_ptr<Curtain> curtain;
};
std::weak_ptr<Curtain>& theCurtain() { return lib::app().shared<StandingCurtain>().curtain; }

}  // namespace

void Loading::prepare() { lib::app().shared<PreparedCurtain>().picture = paintCurtain(lib::app().screen); }

bool Loading::stands() {
  const auto curtain = theCurtain().lock();
  // Someone may still hold a curtain that has been removed, so a live pointer alone is not enough.
  return curtain && !curtain->removed();
}

void Loading::start(std::function<void()> callback) {
  if (const auto& snow = overlays().noise) snow->pause();
  if (stands()) return;
  const auto curtain = engine::run().stage->add<Curtain>(lib::app().screen);
  lib::addTouchBlocker(*curtain);
  theCurtain() = curtain;
  curtain->close();
  if (!callback) return;
  // The timer is the run's, so the change that the child chose takes place even if the curtain is opened meanwhile.
  engine::run().timers->start(irisTime + 100, [callback = std::move(callback)](auto&) {
    // protect() reports failure here if the change threw; going home then gives the closed curtain
    // a scene that opens it.
    if (!engine::protect(callback)) gotoScene(SceneInfo::home());
  });
}

void Loading::leaveFor(const SceneInfo& scene) {
  // The scene is copied, because the change happens only after the curtain has closed.
  start([scene] { gotoScene(scene); });
}

void Loading::destroy(std::function<void()> callback) {
  if (stands())
    theCurtain().lock()->open(std::move(callback));
  else if (callback)
    callback();
}

}  // namespace app
