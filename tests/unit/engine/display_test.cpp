#include <gmock/gmock.h>

#include "engine/core/calls.hpp"
#include "engine/display/shapes.hpp"

using namespace engine;
using testing::ElementsAre;

namespace {

constexpr double nearly = 1e-9;

std::vector<std::string> names(const Group& group) {
  std::vector<std::string> names;
  for (auto& child : group.children()) names.push_back(child->name);
  return names;
}

std::shared_ptr<Rectangle> addBox(Group& group, const std::string& name, double x = 0, double y = 0) {
  auto box = group.add<Rectangle>(x, y, 10, 20);
  box->name = name;
  return box;
}

void expectBounds(const Bounds& box, double xMin, double yMin, double xMax, double yMax) {
  EXPECT_NEAR(box.xMin, xMin, nearly);
  EXPECT_NEAR(box.yMin, yMin, nearly);
  EXPECT_NEAR(box.xMax, xMax, nearly);
  EXPECT_NEAR(box.yMax, yMax, nearly);
}

}  // namespace

TEST(Display, ChildrenKeepTheirOrder) {
  auto stage = std::make_shared<Stage>();
  auto a = addBox(*stage, "a"), b = addBox(*stage, "b"), c = addBox(*stage, "c");
  stage->insert(a);
  EXPECT_THAT(names(*stage), ElementsAre("b", "c", "a"));
  stage->insertAtBack(a);
  EXPECT_THAT(names(*stage), ElementsAre("a", "b", "c"));
  c->toBack();
  b->toFront();
  EXPECT_THAT(names(*stage), ElementsAre("c", "a", "b"));

  stage->insertAbove(*a, c);
  EXPECT_THAT(names(*stage), ElementsAre("a", "c", "b"));
  stage->insertAbove(*a, b);
  EXPECT_THAT(names(*stage), ElementsAre("a", "b", "c"));
  stage->insertBelow(*c, a);
  EXPECT_THAT(names(*stage), ElementsAre("b", "a", "c"));
  stage->insertBelow(*b, c);
  EXPECT_THAT(names(*stage), ElementsAre("c", "b", "a"));
  EXPECT_THROW(stage->insertAbove(*stage, a), Error);

  auto group = stage->add<Group>();
  a->setRotation(30);
  group->insert(a);
  EXPECT_THAT(names(*stage), ElementsAre("c", "b", ""));
  EXPECT_EQ(a->parent(), group.get());
  EXPECT_EQ(a->rotation(), 30);
  EXPECT_THROW(group->insert(group), Error);
  EXPECT_THROW(group->insert(stage), Error);
}

TEST(Display, RemovalTellsTheWholeSubtreeOnce) {
  auto stage = std::make_shared<Stage>();
  auto group = stage->add<Group>();
  auto a = addBox(*group, "a"), b = addBox(*group, "b");
  std::vector<std::string> told;
  for (DisplayObject* object : {static_cast<DisplayObject*>(a.get()), static_cast<DisplayObject*>(b.get()),
                                static_cast<DisplayObject*>(group.get())}) {
    object->listen<Finalize>([&, object](Finalize&) {
      EXPECT_FALSE(object->removed());
      told.push_back(object->name);
      object->remove();  // a second removal does nothing
      b->remove();
    });
  }
  group->name = "group";
  a->addRemovalHook([&] { told.push_back("first hook of a"); });
  a->addRemovalHook([&] { told.push_back("second hook of a"); });
  EXPECT_TRUE(a->isDisplayed());

  group->remove();
  group->remove();
  EXPECT_THAT(told, ElementsAre("b", "second hook of a", "first hook of a", "a", "group"));
  EXPECT_TRUE(a->removed() && b->removed() && group->removed());
  EXPECT_FALSE(a->isDisplayed());
  EXPECT_EQ(a->parent(), nullptr);
  EXPECT_EQ(stage->count(), 0);
  EXPECT_EQ(a->events()->count(), 0);
  EXPECT_THROW(stage->insert(a), Error);
  a->setX(5);  // a removed object can still be used
}

TEST(Display, OwnedSubscriptionsEndWithTheObjectAndEachModuleHasItsOwn) {
  Events events;
  int calls = 0;
  const auto listen = [&] { return events.listen<int>([&](int&) { ++calls; }); };
  const auto group = std::make_shared<Group>();
  auto a = addBox(*group, "a"), b = addBox(*group, "b");
  a->own(listen());
  a->own(listen());
  b->own(listen());
  events.dispatch(1);
  EXPECT_EQ(calls, 3);

  group->clear();  // `a` and `b` are still held
  a->own(listen());
  EXPECT_EQ(events.count(), 0);
  group->own(listen());
  a = b = nullptr;
  events.dispatch(1);
  EXPECT_EQ(calls, 4);

  struct Mine {};
  static_assert(OwnType<Mine> && !OwnType<ScopedSubscription> && !OwnType<std::vector<Mine>> && !OwnType<double>);
}

TEST(Display, AGroupCanBeEmptiedAndUsedAgain) {
  auto group = std::make_shared<Group>();
  auto a = addBox(*group, "a");
  a->listen<Finalize>([&](Finalize&) { group->clear(); });
  group->clear();
  EXPECT_EQ(group->count(), 0);
  addBox(*group, "b");
  EXPECT_THAT(names(*group), ElementsAre("b"));
}

TEST(Display, PointsGoThroughAllParents) {
  auto stage = std::make_shared<Stage>();
  auto outer = stage->add<Group>(), inner = outer->add<Group>();
  outer->setPosition(100, 50);
  outer->setScale(-2, 2);
  inner->setRotation(90);
  inner->setPosition(10, 0);
  const Point there = inner->toContent({5, 0});
  EXPECT_NEAR(there.x, 80, nearly);
  EXPECT_NEAR(there.y, 60, nearly);
  const Point back = inner->toLocal(there);
  EXPECT_NEAR(back.x, 5, nearly);
  EXPECT_NEAR(back.y, 0, nearly);
  outer->setX(0);
  EXPECT_NEAR(inner->toContent({5, 0}).x, -20, nearly);
}

TEST(Display, BoundsAreRightAfterEveryChange) {
  auto stage = std::make_shared<Stage>();
  auto group = stage->add<Group>(), inner = group->add<Group>();
  expectBounds(group->contentBounds(), 0, 0, 0, 0);
  auto a = addBox(*inner, "a"), b = addBox(*inner, "b", 100, 0);
  auto empty = inner->add<Group>();
  empty->setPosition(1000, 1000);  // adds nothing
  expectBounds(group->contentBounds(), -5, -10, 105, 10);

  b->setPosition(50, 30);
  b->setVisible(false);  // still counts
  expectBounds(group->contentBounds(), -5, -10, 55, 40);
  group->setPosition(10, 0);
  expectBounds(inner->contentBounds(), 5, -10, 65, 40);
  expectBounds(inner->localBounds(), -5, -10, 55, 40);

  a->remove();
  group->setRotation(90);
  expectBounds(group->contentBounds(), -30, 45, -10, 55);
  group->setRotation(45);  // the bounds come from the turned children, and not from the group's turned box
  b->setRotation(-45);
  EXPECT_NEAR(group->contentBounds().width(), 10, nearly);
  inner->remove();
  EXPECT_EQ(group->width(), 0);

  auto window = stage->add<Container>(40, 40);
  addBox(*window, "far", 500, 500);
  expectBounds(window->contentBounds(), -20, -20, 20, 20);
  expectBounds(window->child(0).contentBounds(), 495, 490, 505, 510);
}

TEST(Display, HitsFollowTheObjectsOwnAxes) {
  auto stage = std::make_shared<Stage>();
  auto group = stage->add<Group>();
  auto bar = group->add<Rectangle>(100, 100, 100, 10);
  bar->setRotation(45);
  EXPECT_TRUE(bar->hit({130, 130}));
  EXPECT_TRUE(group->hit({130, 130}));
  EXPECT_FALSE(bar->hit({130, 70}));
  bar->setScale(0);
  EXPECT_FALSE(bar->hit({100, 100}));

  auto window = stage->add<Container>(100, 100);
  window->add<Rectangle>(0, 0, 1000, 20);
  EXPECT_TRUE(window->hit({40, 0}));
  EXPECT_FALSE(window->hit({60, 0}));
  EXPECT_FALSE(window->hit({40, 20}));
}

TEST(Display, MeshesStandAboutTheirMiddle) {
  auto stage = std::make_shared<Stage>();
  auto mesh = stage->add<Mesh>(std::vector<Point>{{10, 10}, {30, 10}, {30, 50}}, std::vector<std::uint32_t>{0, 1, 2});
  EXPECT_EQ(mesh->offset(), (Point{20, 30}));
  EXPECT_EQ(mesh->position(), (Point{0, 0}));
  EXPECT_EQ(mesh->uv(1), (Point{1, 0}));
  expectBounds(mesh->contentBounds(), -10, -20, 10, 20);
  mesh->setVertex(0, {0, 10});
  EXPECT_EQ(mesh->vertex(0), (Point{0, 10}));
  EXPECT_EQ(mesh->offset(), (Point{20, 30}));
  expectBounds(stage->contentBounds(), -20, -20, 10, 20);
  EXPECT_THROW(Mesh({{0, 0}}, {0, 1, 2}), Error);
}
