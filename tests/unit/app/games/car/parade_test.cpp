#include "app/games/car/parade.hpp"

#include "app_fixture.hpp"

namespace app {
namespace {

TEST_F(AppFixture, EveryCarOfTheParadeGetsOverTheRainbowHoweverSlowItIs) {
  for (int i = 0; i < 3; ++i) {  // each parade draws four of the six cars
    const auto view = run.stage->add<engine::Group>();
    CarParade parade(*view);
    parade.create();
    parade.start();
    std::vector<Car*> onTheirWay;
    for (const auto& child : static_cast<engine::Group&>(*view->children().back()).children())
      if (auto* car = dynamic_cast<Car*>(child.get())) onTheirWay.push_back(car);
    EXPECT_EQ(onTheirWay.size(), 4);
    for (Car* car : onTheirWay) car->setSpeed(45);
    const auto areOver = [&] {
      std::erase_if(onTheirWay, [](Car* car) { return car->getHeadPos() > 1400; });
      return onTheirWay.empty();
    };
    EXPECT_TRUE(waitUntil(areOver, 30'000));
    parade.exit();
    view->remove();
  }
}

TEST_F(AppFixture, ACloudOfTheParadeComesBackUnseen) {
  const auto view = run.stage->add<engine::Group>();
  CarParade parade(*view);
  parade.create();
  parade.start();
  engine::DisplayObject& cloud = *static_cast<engine::Group&>(view->child(view->count() - 2)).children().back();
  cloud.setX(app.screen.r + cloud.width() / 2);  // it has just left
  ASSERT_TRUE(waitUntil([&] { return cloud.x() < app.screen.cx; }, 60'000));
  EXPECT_LE(cloud.contentBounds().xMax, app.screen.l);
  parade.exit();
}

}  // namespace
}  // namespace app
