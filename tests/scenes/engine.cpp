#include "engine.hpp"

#include "engine/display/shapes.hpp"
#include "engine/display/text.hpp"
#include "engine/run.hpp"

namespace scenes {
using namespace engine;

void EngineScene::create(const std::any&) {
  view().add<Rectangle>(768, 1024, 1536, 2048)->setColor({0.98, 0.93, 0.84});
  auto title = view().add<Text>("Paper playground", 768, 180, Font::app, 110);
  title->name = "title";
  title->setColor({0.45, 0.3, 0.35});
}

}  // namespace scenes
