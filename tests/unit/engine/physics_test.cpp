#include "engine/physics/physics.hpp"

#include <gmock/gmock.h>

#include <random>

#include "engine/display/shapes.hpp"

namespace {

using engine::BodyKind;
using engine::Collision;
using engine::Physics;
using testing::ElementsAre;
using testing::IsEmpty;

struct PhysicsTest : testing::Test {
  PhysicsTest() { physics.start(); }
  void frames(int count) {
    for (int i = 0; i < count; ++i) physics.step(now += 1000.0 / 60);
  }
  std::shared_ptr<engine::Rectangle> box(double x, double y, double size = 40) {
    return stage->add<engine::Rectangle>(x, y, size, size);
  }
  std::shared_ptr<engine::Group> stage = std::make_shared<engine::Group>();
  Physics physics;
  double now = 0;
};

TEST_F(PhysicsTest, ABallFallsAndComesToRestOnTheGround) {
  auto ground = stage->add<engine::Rectangle>(500, 1000, 1000, 100);
  auto ball = box(500, 600);
  physics.addBody(*ground, BodyKind::fixed, {{.bounce = 0, .shape = {{-500, -50}, {500, -50}, {500, 50}, {-500, 50}}}});
  physics.addBody(*ball, BodyKind::dynamic, {{.bounce = 0, .radius = 20}});
  std::vector<Collision::Phase> phases;
  ball->listen<Collision>([&](Collision& c) {
    EXPECT_EQ(&c.other, ground.get());
    phases.push_back(c.phase);
  });
  frames(30);
  EXPECT_NEAR(ball->y(), 600 + 11 * 128 * 0.5 * 0.5 / 2, 10);  // half a second of free fall
  frames(200);
  EXPECT_NEAR(ball->y(), 930, 3);
  EXPECT_THAT(phases, ElementsAre(Collision::Phase::began));
  EXPECT_EQ(ground->position(), (engine::Point{500, 1000}));

  ball->setPosition(500, 100);  // moving the object moves its body
  frames(2);
  EXPECT_LT(ball->y(), 110);
  EXPECT_EQ(phases.size(), 2);
}

TEST_F(PhysicsTest, ListenersMayRemoveWhatCollides) {
  auto a = box(100, 100), b = box(100, 120), c = box(100, 140);
  for (auto& object : {a, b, c}) physics.addBody(*object, BodyKind::dynamic);
  int told = 0;
  for (auto& object : {a, b, c})
    object->listen<Collision>([&](Collision& collision) {
      ++told;
      collision.other.remove();
      physics.stop();
      physics.start();
    });
  frames(2);
  EXPECT_GT(told, 0);
  EXPECT_EQ(physics.count(), 0);
}

TEST_F(PhysicsTest, ABodyGoesWithItsObject) {
  auto group = stage->add<engine::Group>();
  auto a = group->add<engine::Rectangle>(0, 0, 10, 10);
  auto b = box(100, 0);
  const auto body = physics.addBody(*a, BodyKind::dynamic);
  physics.addBody(*b, BodyKind::dynamic);
  const auto joint = physics.weld(*a, *b, {50, 0});
  group->remove();
  frames(1);
  EXPECT_EQ(physics.count(), 1);
  EXPECT_TRUE(joint->removed());
  joint->setSpring(3, 0);
  joint->remove();
  body->setVelocity({1, 1});
  EXPECT_EQ(physics.body(*a), nullptr);

  physics.stop();
  EXPECT_EQ(physics.addBody(*b, BodyKind::dynamic), nullptr);
  EXPECT_FALSE(b->removed());
}

TEST_F(PhysicsTest, FindsBodiesByRegionAndRay) {
  const auto left = box(100, 100), right = box(200, 100), pair = box(400, 100), line = box(500, 300);
  for (const auto& object : {left, right}) physics.addBody(*object, BodyKind::fixed);
  const auto squareAt = [](double x) {
    return engine::BodyElement{.shape = {{x - 20, -20}, {x + 20, -20}, {x + 20, 20}, {x - 20, 20}}};
  };
  physics.addBody(*pair, BodyKind::fixed, {squareAt(-50), squareAt(50)});
  physics.addBody(*line, BodyKind::fixed, {{.shape = {{-500, 0}, {500, 0}}}});

  EXPECT_THAT(physics.query({0, 0, 1000, 1000}), ElementsAre(left, right, pair, line));
  EXPECT_THAT(physics.query({100, 100, 100, 100}), ElementsAre(left)) << "a point";
  EXPECT_THAT(physics.query({122, 0, 178, 200}), IsEmpty()) << "between two bodies";
  EXPECT_THAT(physics.query({390, 100, 410, 100}), ElementsAre(pair)) << "between two elements of one";
  EXPECT_THAT(physics.query({}), IsEmpty());

  EXPECT_THAT(physics.rayCast({0, 100}, {1000, 100}), ElementsAre(left, right, pair));
  EXPECT_THAT(physics.rayCast({400, 0}, {400, 1000}), ElementsAre(line)) << "between two elements of another";
  EXPECT_THAT(physics.rayCast({100, 100}, {200, 100}), ElementsAre(right)) << "it begins in the left one";
  EXPECT_THAT(physics.rayCast({100, 100}, {100, 100}), IsEmpty());
  EXPECT_THAT(physics.rayCast({0, 100}, {NAN, 100}), IsEmpty());

  left->setPosition(100, 500);
  right->remove();
  EXPECT_THAT(physics.query({0, 400, 250, 600}), ElementsAre(left));
  EXPECT_THAT(physics.rayCast({0, 100}, {250, 100}), IsEmpty());
  EXPECT_THAT(physics.rayCast({0, 500}, {250, 500}), ElementsAre(left));
  physics.stop();
  EXPECT_THAT(physics.query({0, 0, 1000, 1000}), IsEmpty());
}

TEST_F(PhysicsTest, JointsHold) {
  auto ceiling = box(500, 100);
  physics.addBody(*ceiling, BodyKind::fixed);
  const auto hang = [&](double x, double y) {
    auto object = box(x, y);
    physics.addBody(*object, BodyKind::dynamic, {{.filter = {.group = -1}, .radius = 20}});
    return object;
  };
  auto welded = hang(600, 100), turning = hang(700, 100), roped = hang(500, 200), sprung = hang(800, 100),
       pulled = hang(300, 300), sliding = hang(200, 500);
  physics.weld(*ceiling, *welded, {500, 100});
  physics.pivot(*ceiling, *turning, {500, 100});
  physics.rope(*ceiling, *roped, {}, {})->setMaxLength(300);
  physics.distance(*ceiling, *sprung, {500, 100}, {800, 100})->setSpring(1, 0);
  physics.touch(*pulled, {300, 300})->setTarget({900, 900});
  const auto piston = physics.piston(*ceiling, *sliding, {200, 500}, {100, 0});
  piston->setMotorEnabled(true);
  piston->setMotorStrength(1000);
  piston->setMotorSpeed(60);
  frames(60);
  EXPECT_NEAR(welded->y(), 100, 2);
  EXPECT_NEAR(std::hypot(turning->x() - 500, turning->y() - 100), 200, 2);
  EXPECT_GT(turning->y(), 150);
  EXPECT_NEAR(pulled->x(), 900, 5);
  EXPECT_NEAR(sliding->x(), 260, 3);
  EXPECT_NEAR(sliding->y(), 500, 2);
  EXPECT_GT(sprung->y(), 150);
  frames(120);
  EXPECT_NEAR(roped->y(), 400, 3);
  EXPECT_EQ(physics.weld(*ceiling, *ceiling, {}), nullptr);
  EXPECT_EQ(physics.weld(*ceiling, *box(0, 0), {}), nullptr);
  EXPECT_EQ(physics.piston(*ceiling, *welded, {}, {}), nullptr);
  EXPECT_EQ(physics.pulley(*ceiling, *welded, {}, {}, {}, {}, 0), nullptr);
}

TEST_F(PhysicsTest, TakesAScaleALaterGravityAndAPause) {
  physics.stop();
  physics.start({0, 0}, 60);
  auto ball = box(0, 0);
  physics.addBody(*ball, BodyKind::dynamic, {{.density = 0}});
  frames(120);  // it falls asleep
  physics.setGravity({0, 10});
  frames(30);
  physics.setPaused(true);
  frames(100);
  physics.setPaused(false);
  frames(30);
  EXPECT_NEAR(ball->y(), 10 * 60 / 2, 6);

  physics.setPaused(true);
  physics.stop();
  physics.start({0, 10}, 60);
  physics.addBody(*ball, BodyKind::dynamic);
  frames(60);
  EXPECT_NEAR(ball->y(), 2 * 10 * 60 / 2, 12) << "the pause was the last world's";
}

TEST_F(PhysicsTest, ASpringBetweenStaticBodiesPullsOnceOneTurnsDynamic) {
  auto ceiling = box(0, 0), weight = box(0, 200);
  physics.addBody(*ceiling, BodyKind::fixed);
  const auto body = physics.addBody(*weight, BodyKind::fixed);
  const auto spring = physics.distance(*ceiling, *weight, {0, 0}, {0, 200});
  spring->setSpring(2, 1);
  body->setKind(BodyKind::dynamic);
  frames(120);
  EXPECT_NEAR(weight->y(), 209, 2);
}

TEST_F(PhysicsTest, ForcesTurnAndPushABody) {
  physics.setGravity({});
  const auto bodyAt = [&](double x) { return physics.addBody(*box(x, 0, 128), BodyKind::dynamic); };
  const auto turned = bodyAt(0), pushed = bodyAt(500), spun = bodyAt(1000);
  turned->setTorque(1);  // of a square of 1 kg and 1 m, whose inertia is 1/6
  pushed->push({2, 0}, {500, 0});
  spun->spin(1);
  physics.step(now += 500);  // a long frame holds 30 steps
  EXPECT_NEAR(turned->angularVelocity(), engine::toDegrees(6 * .5), 1);
  EXPECT_NEAR(pushed->velocity().x, 2 * 128, 1);
  EXPECT_NEAR(spun->angularVelocity(), engine::toDegrees(6), 1);
  EXPECT_EQ(pushed->angularVelocity(), 0);
}

TEST_F(PhysicsTest, BearsAnyShape) {
  std::mt19937 random(7);
  const auto number = [&](double range) { return std::uniform_real_distribution(-range, range)(random); };
  const double odd[] = {0, NAN, INFINITY, -1, 1e30, 1e-9};
  for (int i = 0; i < 3000; ++i) {
    engine::BodyElement element;
    const double range = std::pow(10, number(5));
    for (int corner = random() % 20; corner > 0; --corner) {
      engine::Point p{number(range), random() % 3 ? number(range) : 0};
      if (random() % 50 == 0) p.x = odd[random() % 6];
      element.shape.push_back(random() % 8 || element.shape.empty() ? p : element.shape[0]);
    }
    if (random() % 4 == 0) element.radius = odd[random() % 6];
    if (random() % 10 == 0) element.density = odd[random() % 6];
    auto object = box(number(1000), number(1000));
    physics.addBody(*object, BodyKind::dynamic, {element});
    if (i % 10 == 0) frames(1);
    if (i % 50 == 0) stage->clear();
  }
}

}  // namespace
