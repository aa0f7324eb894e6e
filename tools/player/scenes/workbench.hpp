#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "app/lib/graphics/shape_canvas.hpp"
#include "app/lib/spine_helper/draw_config.hpp"
#include "app/lib/spine_helper/paper_surface.hpp"
#include "engine/scene/scenes.hpp"
#include "lib/context.hpp"

namespace scenes {

/// A big head to paint with every pen and brush, to cover with every paper, to zoom and to turn.
class WorkbenchScene : public engine::Scene {
 public:
  void create(const std::any& parameters) override;
  void destroy() override { bench_.reset(); }

 private:
  void addPens();
  void addBrushes();
  void addPapers();
  /// `onMove` hears from 0 to 1; the thumb begins in the middle.
  void addSlider(const std::string& name, engine::Point, std::function<void(double)> onMove);

  void nextHead();
  /// Makes brush, surfaces and marks what was chosen.
  void takeTool();

  struct Bench : lib::Context {
    std::shared_ptr<engine::Group> turntable, pens, brushes;
    std::shared_ptr<engine::Shape> paperMark;
    std::shared_ptr<app::ShapeCanvas> sample;
    std::vector<app::PaperSurface*> surfaces;
    const std::shared_ptr<app::BaseBrush> brush = std::make_shared<app::BaseBrush>();
    size_t course = 0;
    int pen = 8, preset = 0;
    double size = 1;
    std::string paper;  // empty while the finger paints
  };
  std::unique_ptr<Bench> bench_;
};

}  // namespace scenes
