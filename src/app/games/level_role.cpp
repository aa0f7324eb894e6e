/*
 * Puts an animated role in the place of a level's sprite and plays animations on it. The action
 * first looks for a role linked to its target; if there is none, it makes one, and `takePlace`
 * fits it, gives it a body, hands it the triggers and registers it with the parser. The link is
 * stored on both objects, so later actions find the role from either and merely change its tracks.
 * A frame listener drives the skeleton instead of its own updating.
 */
#include "app/games/level_role.hpp"

#include <algorithm>
#include <cctype>

#include "app/games/level_actions.hpp"
#include "engine/run.hpp"
#include "levels/nodes/sprite.hpp"
#include "levels/triggers/action_string.hpp"
#include "levels/triggers/parser.hpp"
#include "lib/graphics/display_ext.hpp"
#include "lib/graphics/zoom.hpp"

namespace app {
namespace level_role {

using engine::DisplayObject;
using engine::Point;

/// Leads from a sprite, and from the role itself, to the role.
struct Link {
  // Weak, because the role carries a link to itself; a strong pointer there would keep it alive
  // for ever.
  std::weak_ptr<GameRole> role;
};

/// Removes a role with its level, whose timers and tweens it uses.
struct Stay {
  ~Stay() { role->remove(); }
  std::shared_ptr<GameRole> role;
};

// Mirrors and turns the skeleton inside the role, not the role itself, so the role's own axes stay
// straight for the placing at the end.
void fit(const DisplayObject& sprite, GameRole& role) {
  const engine::Size room{sprite.width() * std::abs(sprite.xScale()), sprite.height() * std::abs(sprite.yScale())};
  role.spine->setScale(sprite.xScale() < 0 ? -1 : 1, sprite.yScale() < 0 ? -1 : 1);
  role.spine->setRotation(sprite.rotation());
  // This measures the role after the scale has been set to 1 or -1 and the rotation applied, so it
  // must come after both.
  const Point factors = lib::getObjectScaleValue({role.width(), role.height()}, room, lib::Fit::clampToWidth);
  role.spine->scale(factors.x, factors.y);
  const engine::Bounds box = role.localBounds();
  // The middle of the box's lower edge lands on the sprite's position. With a box from x -50 to
  // 150, `yMax` 20 and a sprite at (300, 400), the role goes to (250, 380).
  role.setPosition(sprite.position() - Point{box.centre().x, box.yMax});
}

std::vector<Point> cornersOf(const engine::Bounds& box) {
  return {{box.xMin, box.yMin}, {box.xMax, box.yMin}, {box.xMax, box.yMax}, {box.xMin, box.yMax}};
}

void addBody(DisplayObject& sprite, GameRole& role, const RoleBody& wanted) {
  const std::pair<std::string_view, engine::BodyKind> kinds[] = {{"static", engine::BodyKind::fixed},
                                                                 {"kinematic", engine::BodyKind::kinematic},
                                                                 {"dynamic", engine::BodyKind::dynamic}};
  const auto kind = std::ranges::find(kinds, wanted.kind, &std::pair<std::string_view, engine::BodyKind>::first);
  // "none" is not in the table, so it ends here like any unknown kind.
  if (kind == std::end(kinds)) return;
  std::vector<engine::BodyElement> elements;
  const auto& fixtures = levels::qmSprite(sprite).qmFixtures;
  for (const auto& box : wanted.boxes) {
    auto& element = elements.emplace_back();
    // Copies the sprite's first fixture element for its material; the shape is replaced in the
    // next line.
    if (!fixtures.empty() && !fixtures[0].fixtureShape.empty()) element = fixtures[0].fixtureShape[0];
    element.shape = cornersOf(box);
    // The way over the screen applies the skeleton's scale, mirroring and rotation to the corner,
    // so `fit` must have run before.
    for (Point& corner : element.shape) corner = role.toLocal(role.spine->toContent(corner));
  }
  if (elements.empty()) elements.push_back({.sensor = true, .shape = cornersOf(role.localBounds())});
  engine::run().physics->addBody(role, kind->second, elements);
}

/// Moves the role in the level's time, so that it also stands still in a pause.
void moveOnScreen(levels::LevelActionContext& ctx, GameRole& role, bool pathWaits) {
  // From here on the skeleton advances only through `updateNow` below, or it would be moved twice
  // in a frame.
  role.spine->stopUpdate();
  role.own(ctx.eachFrame([&role, pathWaits, wasOnScreen = std::optional<bool>()](double delta) mutable {
    const bool isOnScreen = lib::isOnScreen(role);
    // `wasOnScreen` starts empty and so differs from both answers: the first frame already starts
    // or pauses a waiting path.
    if (std::exchange(wasOnScreen, isOnScreen) != isOnScreen && pathWaits) {
      auto& sprite = levels::qmSprite(role);
      isOnScreen ? sprite.startPathMovement() : sprite.pausePathMovement();
    }
    if (isOnScreen) role.spine->updateNow(delta);
  }));
}

/// Brings a level object to life and plays its animations.
struct Spine : levels::Action {
  using Action::Action;
  const std::string name = text("name", {.required = true});
  const std::string play = text("play"), after = text("after");
  const int track = int(number("track", {.min = 0, .max = 10000}));
  const std::string physics = text("physics", {.otherwise = "none"});
  const bool loops = flag("loops", true), autoPath = flag("auto_path", false);

  void onCreated() override { SkeletonFile::load(name); }  // throws if there is none
  bool replacesTarget() const override { return true; }

  void run() override {
    // A target that has its role already skips the replacement, so running the action again only
    // changes the animation.
    auto role = roleOf(target());
    if (!role) {
      role = GameRole::newRole(ctx, roleContextName(ctx), *target().parent(), name);
      takePlace(ctx, target(), role, {.kind = physics}, autoPath);
      setTarget(*role);
    }
    playOn(*role, play, after, track, loops);
  }
};

}  // namespace level_role

void takePlace(levels::LevelActionContext& ctx, engine::DisplayObject& sprite, const std::shared_ptr<GameRole>& role,
               const RoleBody& body, bool pathWaits) {
  using namespace level_role;
  // Keeps the sprite alive to the last line that uses it, even if the level lets go of it on the
  // way.
  const auto held = sprite.ref();
  ctx.keep(levels::Kept::spineObjects, "", std::make_shared<Stay>(role));
  // Both now have the same parent, which lets `fit` copy the sprite's position as it is.
  sprite.parent()->insertBelow(sprite, role);
  fit(sprite, *role);
  role->setVisible(true);
  role->name = sprite.name;
  sprite.data<Link>().role = role->data<Link>().role = role;

  sprite.setVisible(false);
  if (const auto old = engine::run().physics->body(sprite)) old->setSensor(true);
  addBody(sprite, *role, body);

  levels::QMSprite::handOver(sprite, *role);
  auto& triggers = levels::qmNode(*role).qmUserCustomInfo;
  if (triggers && triggers->properties.contains("onLoad")) {
    std::string& onLoad = triggers->properties["onLoad"];
    // Taking an unsigned char matters: `isspace` is undefined for the negative values that bytes
    // of non-ASCII text can have in a plain char.
    std::erase_if(onLoad, [](unsigned char letter) { return std::isspace(letter); });
    // The role inherits the sprite's onLoad and is registered with it below. The actions that
    // bring in a role are taken out, so that it does not ask to be replaced in its turn.
    onLoad = levels::withoutActions(onLoad, {"spine", "place_doodle", "doodle_complete"});
  }
  ctx.levelLoader.replaceSprite(sprite, role);
  ctx.parser->clearSignal(sprite);
  ctx.parser->replaceTarget(sprite, *role);
  sprite.data<levels::Triggers>().takenOver = true;
  moveOnScreen(ctx, *role, pathWaits);
  // Comes last, when the name, the triggers and the parser's targets already belong to the role.
  ctx.parser->parseAndRegister({role});
}

std::shared_ptr<GameRole> roleOf(const engine::DisplayObject& object) {
  const auto* link = object.findData<level_role::Link>();
  return link ? link->role.lock() : nullptr;
}

std::string roleContextName(const levels::LevelActionContext& ctx) { return ctx.name.empty() ? "car" : ctx.name; }

void playOn(GameRole& role, const std::string& animation, const std::string& after, int track, bool loops) {
  auto& state = role.spine->state;
  if (animation.empty()) return state.clear(track);
  const auto* current = state.current(track);
  // The running animation is left alone, and so `after` and `loops` have no effect in this case.
  if (current && current->animation && current->animation->name == animation) return;
  if (after.empty()) {
    role.playAnim(animation, {.loop = loops}, track);
    return;
  }
  // `loops` goes to the second animation: with "wave" and then "idle", "wave" plays through and
  // its completion starts "idle", looping or not.
  role.playAnim(animation,
                {.onComplete = [&role, after, track, loops] { role.playAnim(after, {.loop = loops}, track); }}, track);
}

void addRoleActions(levels::ActionManager& actions) { actions.add<level_role::Spine>("spine"); }

}  // namespace app
