#include "app/character/spine_color_object.hpp"

#include <algorithm>
#include <nlohmann/json.hpp>

#include "app/character/paper_surface.hpp"
#include "lib/math/geometry.hpp"

namespace app {

SpineColorObject::SpineColorObject(const std::string& spineName, PartOptions options, SurfaceRecords saved)
    : SpineAnimeCombine(PartKind::headComponent, partTypeNamed(spineName).value(), spineName, std::move(options),
                        std::move(saved)) {
  build();
  if (type == PartType::mouth) spine()->startUpdate();
}

void SpineColorObject::setDragAlpha(double alpha) {
  if (type != PartType::mouth || !selectedOutline()) return SpineAnimeCombine::setDragAlpha(alpha);
  spine()->setVisible(alpha == 1);
  layOnPaper(alpha < 1, alpha);
}

std::vector<PaperSurface*> SpineColorObject::findLinkedObjects(const PaperSurface& target) const {
  const auto names = customData(target).list("link");
  auto linked = surfaces();
  std::erase_if(linked, [&](const PaperSurface* surface) { return std::ranges::count(names, surface->name) == 0; });
  return linked;
}

void SpineColorObject::setColors(const Colors& colors) {
  for (PaperSurface* surface : surfaces())
    if (const auto color = colors.find(surface->name); color != colors.end()) surface->setColor(color->second);
}

engine::Json SpineColorObject::toData() const {
  engine::Json colors = engine::Json::object();
  for (const PaperSurface* surface : surfaces())
    if (!surface->color().empty()) colors[surface->name] = surface->color();
  return {{"jsonFilename", file_->name}, {"colors", std::move(colors)}, {"skin", engine::Json::array()}};
}

std::vector<std::string> SpineColorObject::getAllCustomAttaches() const {
  std::vector<std::string> all;
  for (const PaperSurface* surface : surfaces())
    for (std::string& name : customData(*surface).list("attach")) all.push_back(std::move(name));
  return all;
}

bool SpineColorObject::playDefault(std::string_view animation) {
  const auto* playing = spine()->state.current(0);
  return !(playing && playing->animation->name == animation) && spine()->checkPlay(0, animation, {.loop = true});
}

void SpineColorObject::faceAt(engine::Point target, engine::Point centre, double radius, double milliseconds) {
  constexpr double speed = 15;  // shares of the remaining way in a second
  const engine::Point way = target - centre;
  const double distance = lib::length(way), lean = distance > radius ? radius / distance : 0;
  engine::skeleton::Bone& root = *spine()->skeleton.root();
  const double share = std::min(speed * milliseconds / 1000, 1.0);
  root.pose.x += (root.setup.x + way.x * lean * (spine()->skeleton.flipX ? -1 : 1) - root.pose.x) * share;
  root.pose.y += (root.setup.y - way.y * lean - root.pose.y) * share;
  spine()->updateNow(0);
}

}  // namespace app
