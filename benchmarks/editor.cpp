// The editor: how soon it opens, and what a frame costs under a finger.

#include "app/screens/editor/builder.hpp"
#include "app_bench.hpp"
#include "config/start.hpp"

namespace {

using app::PartType;

struct Editor {
  explicit Editor(engine::RunOptions options = bench::tablet()) : run(std::move(options)) {
    config::startWith(app::SceneInfo::home().name);
    bench::frame(run);
  }
  void open() {
    app::gotoScene(app::SceneInfo::draw());
    child.wait(1600);
  }
  engine::Run run;
  lib::App app;
  app::Builder child{run};
};

}  // namespace

/// From the home screen into a free build, up to its first drawn frame.
FIGURE(editor_open_ms, "ms") {
  Editor editor;
  return bench::openingTime(app::SceneInfo::draw(), 7, [] { app::gotoScene(app::SceneInfo::home()); });
}

/// A frame in which a hand is dragged over a head with 16 members, a body and 12 limbs.
FIGURE(editor_drag_ms, "ms") {
  Editor editor;
  app::Builder& child = editor.child;
  editor.open();
  const auto place = [&](PartType type, int count, engine::Point first) {
    const auto choices = app::PickerConfig::everything().choices(type);
    for (int i = 0; i < count; ++i) child.place(choices.at(i), first + engine::Point{60.0 * i, 0});
  };
  place(PartType::face, 1, {768, 900});
  child.nextStep();
  place(PartType::eye, 8, {550, 900});
  place(PartType::eyebrow, 4, {650, 750});
  place(PartType::mouth, 2, {700, 1150});
  place(PartType::hair, 2, {740, 700});
  child.goToBody();
  place(PartType::body, 1, {768, 750});
  place(PartType::leg, 4, {680, 1000});
  place(PartType::hand, 8, {550, 720});
  if (child.parts().size() + child.head()->members()->getMembersByKey().size() != 30)
    throw engine::Error("The character is not complete");

  child.pullOut({PartType::hand, "roles1/angel", "handL"});
  double angle = 0;
  return bench::frameTime(editor.run, [&] {
    angle += 5;
    const engine::Point finger = lib::rotateAboutPoint({768, 400}, {768, 650}, angle);
    editor.run.touches->finger(1, engine::TouchPhase::moved, finger);
  });
}

/// The longest frame while the largest head is pulled out and dropped, and the child goes through all steps. The screen
/// is sharp enough for the head's full-size pictures.
FIGURE(editor_worst_ms, "ms") {
  Editor editor({.windowless = true, .width = 1536, .height = 2048, .seed = 1});
  app::Builder& child = editor.child;
  editor.open();
  return bench::worstFrame(child, [&] {
    child.pullOut({PartType::face, bench::largestFace()});
    for (double y = 1700; y > 900; y -= 40) child.touch(engine::TouchPhase::moved, {768, y});
    child.release({768, 900});
    child.goToBody();
    child.backStep();
  });
}
