#include "app/character/cutoff_object_free.hpp"

#include <algorithm>
#include <nlohmann/json.hpp>

#include "app/character/draw_config.hpp"
#include "app/painting/canvas_utility.hpp"
#include "app/painting/material.hpp"
#include "app/painting/paper_edge.hpp"
#include "engine/run.hpp"
#include "lib/app.hpp"
#include "lib/graphics/shader.hpp"
#include "lib/touch/pinch_zoom_rotate.hpp"

namespace app {

using engine::Point;

std::shared_ptr<CutoffObjectFree> CutoffObjectFree::create(const CutPieceData& data, const PartOptions& options) {
  const lib::Polygon outline(data.vertices);
  std::vector<std::uint32_t> triangles = outline.triangulate();
  if (triangles.empty()) {
    lib::app().log.debug("An outline makes no piece of paper");
    return nullptr;
  }
  return std::shared_ptr<CutoffObjectFree>(new CutoffObjectFree(data, outline, std::move(triangles), options));
}

CutoffObjectFree::CutoffObjectFree(const CutPieceData& data, const lib::Polygon& outline,
                                   std::vector<std::uint32_t> triangles, const PartOptions& options)
    : shapeVertices_(data.vertices), triangles_(std::move(triangles)) {
  for (const Point corner : outline.vertices()) ofSheet_.add(corner);
  for (const Point corner : outline.vertices()) corners_.push_back(corner - ofSheet_.centre());
  setPosition(ofSheet_.centre());

  if (!options.noShadow) shadow_ = add<Shadow>(cloneMesh(), cloneMesh());
  view_ = cloneMesh();
  insert(view_);
  changeMaterial(data.surface.material.empty() ? std::string(DrawConfig::defaultMaterial) : data.surface.material);

  const auto showPaint = [this](const engine::TextureRef& paint) {
    auto mesh = cloneMesh();
    mesh->setFill(paint);
    return mesh;
  };
  const engine::Size size{view_->width(), view_->height()};
  const auto saved = loadPaint(data.surface.paint, size, options);
  if (!options.noCanvas) {
    constexpr double reach = 80;  // a finger finds thin parts of the paper as if they were this wide
    addCanvas(size, Poly(corners_, this), showPaint, reach);
    canvas()->setPaint(saved);
  } else if (saved) {
    insert(showPaint(saved));
  }

  insert(createPaperEdge(lib::Polygon(corners_)));  // without it, pieces of one paper would melt into one shape

  if (size.width < smallestTouch || size.height < smallestTouch) {
    auto room = add<engine::Rectangle>(0, 0, std::max(size.width, smallestTouch), std::max(size.height, smallestTouch));
    room->setAlpha(0);
    room->setHitTestable(!options.noCanvas);
  }
}

std::shared_ptr<engine::Mesh> CutoffObjectFree::cloneMesh() const {
  return std::make_shared<engine::Mesh>(corners_, triangles_);
}

void CutoffObjectFree::showMaterial(const std::string& textureFile) { setMaterial(*view_, textureFile, ofSheet_); }

engine::Json CutoffObjectFree::serialize() const {
  const auto flat = [](const auto& points) {
    engine::Json numbers = engine::Json::array();
    for (const Point point : points) numbers.insert(numbers.end(), {point.x, point.y});
    return numbers;
  };
  std::vector<Point> triangles;
  for (const std::uint32_t corner : triangles_) triangles.push_back(corners_[corner] + ofSheet_.centre());
  const Point place = toContent({});
  return {{"isFreeCut", true},
          {"paintName", paintName},
          {"textureFile", materialName()},
          {"materialName", materialName()},
          {"vertices", flat(triangles)},
          {"shapeVertices", flat(shapeVertices_)},
          {"wh", {{"width", view_->width()}, {"height", view_->height()}}},
          {"position", {{"x", place.x}, {"y", place.y}}},
          {"rotation", rotation()},
          {"scale", {{"x", xScale()}, {"y", yScale()}}},
          {"zOrder", parent() ? parent()->indexOf(*this) : 0}};
}

void CutoffObjectFree::showSelectedOutline() {
  if (rim_) return;
  constexpr double width = 4;
  rim_ = cloneMesh();
  rim_->setScale(1 + 2 * width / std::max(view_->width(), view_->height()));
  rim_->setEffect(lib::shader::filters::time_dependent_color);
  insertBelow(*view_, rim_);
}

void CutoffObjectFree::hideSelectedOutline() {
  if (rim_) std::exchange(rim_, nullptr)->remove();
}

void CutoffObjectFree::shadowExpand() {
  if (!shadow_) return;
  replaceShadow(Shadow::createByObject(cloneMesh(), 0.5));
  shadow_->expand(2, 0.6);
}

void CutoffObjectFree::shadowReset() {
  if (shadow_) replaceShadow(std::make_shared<Shadow>(cloneMesh(), cloneMesh()));
}

void CutoffObjectFree::replaceShadow(std::shared_ptr<Shadow> shadow) {
  insertBelow(*shadow_, shadow);
  std::exchange(shadow_, std::move(shadow))->remove();
}

void CutoffObjectFree::showOnly(const DisplayObject* only) {
  for (const auto& child : children()) child->setVisible(!only || child.get() == only);
}

void CutoffObjectFree::setDragAlpha(double alpha) {
  showOnly(alpha < 1 ? view_.get() : nullptr);
  view_->setAlpha(alpha);
}

void CutoffObjectFree::showContourWhenCovered() {
  lib::Component::disable(lib::PinchZoomRotate::name, *this);
  if (shadow_) {
    showOnly(shadow_.get());
    shadow_->topLeft->setAlpha(0.65);
    shadow_->bottomRight->setVisible(false);
  }
  if (!outline_) return;
  if (!outlineWasVisible_) outlineWasVisible_ = outline_->visible();
  outline_->setAlpha(0.4);
  outline_->setVisible(true);
}

void CutoffObjectFree::showAllWhenNotCovered() {
  lib::Component::enable(lib::PinchZoomRotate::name, *this);
  showOnly(nullptr);
  if (shadow_) {
    shadow_->topLeft->setAlpha(1);
    shadow_->bottomRight->setVisible(true);
  }
  if (!outlineWasVisible_) return;
  outline_->setAlpha(1);
  outline_->setVisible(*std::exchange(outlineWasVisible_, {}));
}

const std::shared_ptr<engine::Mesh>& CutoffObjectFree::createOutline() {
  if (!outline_ || !outline_->parent()) {
    BaseBrush brush;
    brush.color = {1, 1, 1};
    brush.setSize(6);
    auto ring = corners_;
    ring.push_back(ring.front());
    outline_ = createDottedMesh(ring, 2, brush);
    outline_->setVisible(false);
    engine::run().stage->insert(outline_);
  }
  const Point middle = outline_->offset();
  outline_->setMatrix(outline_->parent()->toContentMatrix().inverse() * toContentMatrix() *
                      engine::Matrix{.tx = middle.x, .ty = middle.y});
  return outline_;
}

void CutoffObjectFree::clearOutline() {
  if (outline_) std::exchange(outline_, nullptr)->remove();
  outlineWasVisible_.reset();
}

}  // namespace app
