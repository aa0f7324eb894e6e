#include "app/controls/time_line.hpp"

#include "engine/run.hpp"
#include "lib/app.hpp"
#include "lib/graphics/images.hpp"

namespace app {

TimeLine::TimeLine(double time) : timeLimit_(time) {
  const lib::Images& images = *lib::app().images;
  container_ = add<engine::Container>(0, 0);
  fuse_ = images.newImageRect(*container_, "assets/images/scene/game/fireLine.png");
  container_->setSize(fuse_->width(), fuse_->height());
  bomb_ = images.newImageRect(*this, "assets/images/scene/game/bomb.png");
  bomb_->setPosition(fuse_->width() / 2 + 28, -5);
  spark_ = images.newSprite("assets/images/sprite/animations/spark.json");
  spark_->setX(-fuse_->width() / 2);
  insert(spark_);
  explosion_ = images.newSprite("assets/images/sprite/animations/burst.json");
  explosion_->setPosition(bomb_->position());
  explosion_->setVisible(false);
  insert(explosion_);
}

void TimeLine::clock(double delta) {
  if (timePast_ >= timeLimit_) return;
  start();
  timePast_ += delta;
  if (timePast_ >= timeLimit_) return explode();
  // The fuse stands still on the screen while its clipping window slides off towards the bomb.
  const double way = timePast_ / timeLimit_ * fuse_->width();
  container_->setX(way);
  fuse_->setX(-way);
  spark_->setX(way - fuse_->width() / 2);
}

void TimeLine::explode() {
  container_->setVisible(false);
  bomb_->setVisible(false);
  spark_->setVisible(false);
  spark_->pause();
  explosion_->setVisible(true);
  explosion_->listen<engine::SequenceEnded>([this](auto&) {
    explosion_->setVisible(false);
    dispatch(Exploded{});
  });
  explosion_->play();
}

}  // namespace app
