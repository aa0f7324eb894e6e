#include "app/games/hide_and_seek/scene.hpp"

#include "lib/app.hpp"

namespace app::hide_and_seek {

Scene::Scene(lib::Context& ctx, engine::Group& parent) : sceneUI_(ctx, parent, "game_hide_and_seek") {
  for (const char* number : {"1", "2", "3", "4", "5"}) addWindow(ctx, number);
  addDoor(ctx);
}

void Scene::addWindow(lib::Context& ctx, const std::string& number) {
  auto& window = *sceneUI_.getChild<LayoutNode>("window" + number);
  auto& inside = *window.getChild<LayoutNode>("1");
  auto& frame = *inside.getChild<engine::Shape>("frame" + number);
  auto& curtain = *inside.getChild("shelter" + number);
  groupMask(inside, frame);
  curtain.setPosition(frame.position());
  shelters_.emplace_back(ctx, Shelter::Kind::window, curtain, frame, *inside.getChild<engine::Group>("role"));

  // On a tall screen the windows spread downwards.
  const auto& screen = lib::app().screen;
  window.translate(0, (lib::getWorldPos(window).y - screen.t) * (screen.rh / screen.h - 1));
}

void Scene::addDoor(lib::Context& ctx) {
  auto& door = *sceneUI_.getChild<LayoutNode>("door");
  auto& opening = *door.getChild<engine::Shape>("doorback");
  auto& leaf = *door.getChild("shelter");
  groupMask(door, opening);
  leaf.setX(opening.x());
  shelters_.emplace_back(ctx, Shelter::Kind::door, leaf, opening, *door.getChild<engine::Group>("role"));
}

void Scene::groupMask(engine::Group& group, const engine::DisplayObject& opening) const {
  app::groupMask(group, opening, sceneUI_.getImagePath() + opening.name + "_mask.png");
}

std::shared_ptr<LayoutNode> Scene::createWanted(engine::Group& parent) const {
  const auto poster = sceneUI_.clone("wanted")->ref<LayoutNode>();
  parent.insert(poster);
  poster->centering();
  poster->setVisible(true);
  return poster;
}

}  // namespace app::hide_and_seek
