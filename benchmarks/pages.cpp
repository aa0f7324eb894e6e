// The colour page and the cut page, played with a finger in the real editor.

#include "app/character/paper_surface.hpp"
#include "app/screens/editor/decorator.hpp"
#include "app_bench.hpp"
#include "config/start.hpp"

namespace {

using app::PartType;

struct PagesBench {
  PagesBench() {
    config::startWith(app::SceneInfo::draw().name, app::SceneInfo::draw({}, app::SceneData::free()).params);
    child.wait(1600);
  }

  engine::Run run{bench::tablet()};
  lib::App app;
  app::Builder child{run};
  app::Decorator artist{child};
};

}  // namespace

/// The longest frame while the colour page opens, a paper is changed and a first stroke is drawn on the largest head.
FIGURE(colour_worst_ms, "ms") {
  PagesBench editor;
  editor.child.place({PartType::face, bench::largestFace()}, {768, 900});
  const double worst = bench::worstFrame(editor.child, [&] {
    editor.artist.press("color");
    editor.child.tapOn("paper102");
    editor.child.tap(editor.child.onFace({}));
    editor.artist.press("draw");
    editor.artist.trace(arc(editor.child.onFace({}), 200, 1, 30));
  });
  const auto surfaces = editor.child.head()->surfaces();
  if (std::ranges::none_of(surfaces, [](auto* surface) { return surface->canvas()->isDirty(); }))
    throw engine::Error("Nothing was painted");
  return worst;
}

/// The longest frame from the scissors in the list to a large, spiky pair of parts in the editor.
FIGURE(cut_worst_ms, "ms") {
  PagesBench editor;
  editor.child.place({PartType::face, "face/1"}, {768, 900});
  editor.child.nextStep();
  const engine::Point centre{768, 1100};
  Line loop = arc(centre, 650, 1, 120);
  for (size_t i = 1; i < loop.size(); i += 2) loop[i] = centre + (loop[i] - centre) * 0.88;
  const double worst = bench::worstFrame(editor.child, [&] { editor.artist.cut(PartType::eye, "paper102", loop); });
  if (editor.child.head()->members()->getMembersCount(PartType::eye) != 2) throw engine::Error("Nothing was cut");
  return worst;
}

/// A frame of the 200th stroke on a head as a multiple of a frame of the first one.
FIGURE(stroke_growth, "times") {
  PagesBench editor;
  editor.child.place({PartType::face, bench::largestFace()}, {768, 900});
  editor.artist.press("color");
  editor.artist.press("draw");
  const Line stroke = arc(editor.child.onFace({}), 200, 4, 100);
  const auto frameOfStroke = [&] {
    return bench::median(bench::frameTimes(editor.child, [&] { editor.artist.trace(stroke); }));
  };
  const double first = frameOfStroke();
  for (int strokes = 2; strokes < 200; ++strokes) editor.artist.trace(arc(editor.child.onFace({}), strokes, 0.5, 3));
  return frameOfStroke() / first;
}
