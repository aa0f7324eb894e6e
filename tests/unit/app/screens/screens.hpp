#pragma once
// Tells a test which screen is shown, and replaces the screens that it does not test.
//
//   standIn<DrawParams>(SceneInfo::draw());
//   tapOn("edit");
//   EXPECT_EQ(sceneParams<DrawParams>().pageNo, 2);

#include "app/screens/loading.hpp"
#include "app/screens/my_scene.hpp"
#include "engine/run.hpp"

namespace app {

/// Registers, under the name of that screen, one that shows nothing and opens the curtain.
template <class Params = ListParams>
void standIn(const SceneInfo& scene) {
  struct StandIn : SceneWith<Params> {
    void onCreate() override { Loading::destroy(); }
  };
  engine::run().scenes->add(scene.name, [] { return std::make_unique<StandIn>(); });
}

inline bool isAt(const SceneInfo& scene) { return engine::run().scenes->current()->name() == scene.name; }

/// Returns the parameters of the current screen. Throws if they are of another type.
template <class Params>
const Params& sceneParams() {
  return dynamic_cast<SceneWith<Params>&>(*engine::run().scenes->current()).info;
}

}  // namespace app
