#include "app/painting/render_texture_canvas.hpp"

#include "engine/run.hpp"

namespace app {

RenderTextureCanvas::RenderTextureCanvas(double width, double height, std::shared_ptr<engine::Shape> view)
    : BaseCanvas(width, height), texture_(engine::run().textures->makeCanvas(width, height)) {
  if (view)
    view->setFill(texture_);
  else
    view = std::make_shared<engine::Image>(texture_);
  insert(view);
}

void RenderTextureCanvas::clear() {
  texture_->renderAnew();
  setDirty(false);
}

}  // namespace app
