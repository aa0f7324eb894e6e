// Actions that remove their target, or change its body and its look.

#include "engine/display/shapes.hpp"
#include "engine/run.hpp"
#include "levels/actions/actions.hpp"
#include "levels/nodes/sprite.hpp"
#include "levels/triggers/context.hpp"
#include "lib/app.hpp"
#include "lib/graphics/color.hpp"

namespace levels {
namespace {

using engine::Body;
using engine::DisplayObject;
using engine::Point;

/// Calls back with the object's body, or with one that ignores everything if it has none.
template <class F>
void withBody(DisplayObject& object, F call) {
  Body none;
  const auto own = engine::run().physics->body(object);
  call(own ? *own : none);
}

/// Removes the target.
struct Destroy : Action {
  using Action::Action;
  void run() override { target().remove(); }
};

/// Lets the target fall. The first time, it also loses its speed.
struct PhysicToDynamic : Action {
  using Action::Action;
  bool isInitialized = false;
  void run() override {
    withBody(target(), [this](Body& body) {
      if (!std::exchange(isInitialized, true)) body.setKind(engine::BodyKind::fixed);
      body.setKind(engine::BodyKind::dynamic);
    });
  }
};

/// Freezes the target where it is, and ends what moves it.
struct PhysicToStatic : Action {
  using Action::Action;
  void run() override {
    ctx.clearTargetJoint(target());
    withBody(target(), [](Body& body) { body.setKind(engine::BodyKind::fixed); });
  }
};

/// Puts walls just outside the screen's edges, so that nothing gets lost. They stay until the target gets new ones.
struct PhysicBoundary : Action {
  using Action::Action;
  bool enable = flag("enable", true);
  bool left = flag("left", true), right = flag("right", true), top = flag("top", true), bottom = flag("bottom", true);

  struct Boundary {
    std::shared_ptr<engine::Group> walls;
  };

  void run() override {
    auto& walls = target().data<Boundary>().walls;
    if (walls) std::exchange(walls, nullptr)->remove();
    if (!enable) return;
    walls = target().parent()->add<engine::Group>();
    walls->setPosition(target().position());

    constexpr double gap = 30, thickness = 80;
    const auto& screen = lib::app().screen;
    const engine::Bounds inner{screen.l - gap, screen.t - gap, screen.r + gap, screen.b + gap};
    const engine::Bounds outer{inner.xMin - thickness, inner.yMin - thickness, inner.xMax + thickness,
                               inner.yMax + thickness};
    std::vector<engine::BodyElement> elements;
    const auto add = [&](bool wanted, const engine::Bounds& wall, double friction, double bounce) {
      if (!wanted) return;
      auto& shape =
          elements.emplace_back(engine::BodyElement{.friction = friction, .bounce = bounce, .filter = {.group = -1}})
              .shape;
      for (const double x : {wall.xMin, wall.xMax})
        for (const double y : {wall.yMin, wall.yMax}) shape.push_back(walls->toLocal({x, y}));
    };
    add(left, {outer.xMin, outer.yMin, inner.xMin, outer.yMax}, 0.8, 0);
    add(right, {inner.xMax, outer.yMin, outer.xMax, outer.yMax}, 0.2, 0.4);
    add(top, {outer.xMin, outer.yMin, outer.xMax, inner.yMin}, 0.2, 0.4);
    add(bottom, {outer.xMin, inner.yMax, outer.xMax, outer.yMax}, 0.8, 0);
    engine::run().physics->addBody(*walls, engine::BodyKind::fixed, elements);
  }
};

/// The point of an object's picture that marks its place, as shares of its width and height.
struct Anchor {
  double x = 0.5, y = 0.5;
};

/// Moves an object so that its new anchor lies where the old one did.
void moveAnchor(DisplayObject& object, Anchor next) {
  const Anchor old = std::exchange(object.data<Anchor>(), next);
  const Point shift{(old.x - next.x) * object.width(), (old.y - next.y) * object.height()};
  object.setPosition(object.parent()->toLocal(object.toContent(shift)));
}

/// Sets any properties of its target. Those that it does not know become free fields, see `LevelFields`.
struct Prop : Action {
  using Action::Action;

  struct Number {
    const char* key;
    Limit limit;
    void (*set)(DisplayObject&, Body&, double);
  };
  static constexpr Number numbers[] = {
      {"alpha", {0, 1}, [](auto& object, auto&, double value) { object.setAlpha(value); }},
      {"gravityScale", {-1000, 1000}, [](auto&, auto& body, double value) { body.setGravityScale(value); }},
      {"angularVelocity", {-1000, 1000}, [](auto&, auto& body, double value) { body.setAngularVelocity(value); }},
      {"angularDamping", {0, 1000}, [](auto&, auto& body, double value) { body.setAngularDamping(value); }},
      {"linearDamping", {0, 1000}, [](auto&, auto& body, double value) { body.setLinearDamping(value); }},
      {"anchorX",
       {-1, 1},
       [](auto& object, auto&, double value) { moveAnchor(object, {value, object.template data<Anchor>().y}); }},
      {"anchorY",
       {-1, 1},
       [](auto& object, auto&, double value) { moveAnchor(object, {object.template data<Anchor>().x, value}); }},
  };
  struct Flag {
    const char* key;
    void (*set)(DisplayObject&, Body&, bool);
  };
  static constexpr Flag flags[] = {
      {"visible", [](auto& object, auto&, bool value) { object.setVisible(value); }},
      {"isHitTestable", [](auto& object, auto&, bool value) { object.setHitTestable(value); }},
      {"sensor", [](auto&, auto& body, bool value) { body.setSensor(value); }},
      {"isFixedRotation", [](auto&, auto& body, bool value) { body.setFixedRotation(value); }},
  };

  /// Reads "X_Y".
  static Point velocity(const std::string& text) {
    constexpr Limit limit{-100'000, 100'000};
    const size_t mark = text.find('_');
    if (mark == text.npos) rejectProperty("linearVelocity", "needs two numbers");
    return {TypeParser::number(text.substr(0, mark), "linearVelocity", limit),
            TypeParser::number(text.substr(mark + 1), "linearVelocity", limit)};
  }

  /// Checks the values while the level loads.
  void onCreated() override {
    for (const auto& [key, value] : extension) {
      if (const auto* number = std::ranges::find(numbers, key, &Number::key); number != std::end(numbers))
        TypeParser::number(value, key, number->limit);
      if (key == "linearVelocity") velocity(TypeParser::string(value, key));
      if (key == "color") lib::hexColor(TypeParser::string(value, key));
    }
  }

  void run() override {
    withBody(target(), [this](Body& body) {
      for (const auto& [key, value] : extension) set(target(), body, key, value);
    });
  }

  static void set(DisplayObject& object, Body& body, const std::string& key, const Value& value) {
    if (const auto* number = std::ranges::find(numbers, key, &Number::key); number != std::end(numbers))
      return number->set(object, body, TypeParser::number(value, key));
    if (const auto* flag = std::ranges::find(flags, key, &Flag::key); flag != std::end(flags)) {
      if (const auto on = TypeParser::boolean(value)) flag->set(object, body, *on);
      return;
    }
    if (key == "linearVelocity") return body.setVelocity(velocity(TypeParser::string(value, key)));
    if (key == "removePhysics") return engine::run().physics->removeBody(object);
    if (key == "qmPath") return movePath(qmSprite(object), TypeParser::string(value, key));
    if (key == "color") {
      if (auto* shape = dynamic_cast<engine::Shape*>(&object))
        shape->setColor(lib::hexColor(std::get<std::string>(value)));
      return;
    }
    if (!std::holds_alternative<std::function<void()>>(value)) object.data<LevelFields>()[key] = value;
  }

  static void movePath(QMSprite& sprite, const std::string& command) {
    if (command == "start") sprite.startPathMovement();
    if (command == "pause") sprite.pausePathMovement();
    if (command == "stop") sprite.stopPathMovement();
  }
};

}  // namespace

void addObjectActions(ActionManager& actions) {
  actions.add<Destroy>("destroy");
  actions.add<PhysicToDynamic>("physic_to_dynamic");
  actions.add<PhysicToStatic>("physic_to_static");
  actions.add<PhysicBoundary>("physic_boundary");
  actions.add<Prop>("prop");
}

}  // namespace levels
