#include "engine/graphics/drawlist.hpp"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "engine/graphics/texture.hpp"

namespace engine {
namespace drawlist {

std::uint32_t pack(Color color, float alpha) {
  const float a = color.a * alpha, k = a * 255;
  const auto part = [](float v) { return static_cast<std::uint32_t>(v + 0.5f); };
  return part(color.r * k) | part(color.g * k) << 8 | part(color.b * k) << 16 | part(k) << 24;
}

bool isTurned(const Matrix& m) { return !((m.b == 0 && m.c == 0) || (m.a == 0 && m.d == 0)); }

}  // namespace drawlist

void DrawList::follow(Group& stage, const Matrix& toPixels) {
  if (toPixels != toPixels_) rearranged_ = true;
  for (size_t i = 0; i < reordered_.size() && !rearranged_; ++i) rearranged_ = !inOrder(*reordered_[i]);
  for (size_t i = 0; i < touched_.size() && !rearranged_; ++i) {
    const size_t item = touched_[i];
    place(items_[item]);
    if (item + 1 < items_.size() && items_[item + 1].shape == items_[item].shape) place(items_[item + 1]);  // its stroke
  }
  if (rearranged_) {
    following_ = true;
    begin(toPixels);
    add(stage);
  }
  reordered_.clear();
  touched_.clear();
  rearranged_ = false;
}

void DrawList::lay(std::span<DisplayObject* const> objects, const Matrix& toPixels) {
  begin(toPixels);
  for (DisplayObject* object : objects) add(*object);
}

void DrawList::touch(int item) {
  if (item < 0 || items_[item].touched) return;
  items_[item].touched = true;
  touched_.push_back(item);
}

/// Do the children still lie as they were laid?
bool DrawList::inOrder(const Group& group) const {
  int last = -1;
  for (auto& child : group.children_) {
    if (child->item_ < 0) continue;
    if (child->item_ < last) return false;
    last = child->item_;
  }
  return true;
}

void DrawList::begin(const Matrix& toPixels) {
  toPixels_ = toPixels;
  pixelsPerUnit_ = std::hypot(toPixels.a, toPixels.b);
  vertices_.clear(), indices_.clear(), batches_.clear(), clips_.clear(), items_.clear();
  clip_ = -1;
}

void DrawList::add(DisplayObject& object) {
  const bool shown = object.visible_ && object.alpha_ > 0;
  if (following_) {
    object.drawList_ = this;
    object.item_ = shown ? static_cast<int>(items_.size()) : -1;
  }
  if (!object.isGroup_) {
    auto& shape = static_cast<Shape&>(object);
    const size_t before = items_.size();
    if (shown && shape.filled_) addItem(shape, false);
    if (shown && shape.strokeWidth_ > 0) addItem(shape, true);
    if (following_ && items_.size() == before) object.item_ = -1;
    return;
  }
  auto& group = static_cast<Group&>(object);
  if (!shown) {
    if (following_)
      for (auto& child : group.children_) child->leaveDrawList();
    return;
  }
  const int outer = clip_;
  if (group.clips_ || group.mask_) {
    clips_.push_back({&group, outer});
    clip_ = static_cast<int>(clips_.size()) - 1;
  }
  for (auto& child : group.children_) add(*child);
  clip_ = outer;
}

void DrawList::addItem(Shape& shape, bool stroke) {
  Item item{&shape, nullptr, static_cast<std::uint32_t>(vertices_.size()), 4, stroke, false, false};
  const Matrix& view = shape.toContentMatrix();
  if (shape.outline_ == Shape::Outline::patch) {
    item.paint = shape.patch(toPixels_ * view).texture;
    if (!item.paint) return;
  } else if (!stroke) {
    item.paint = shape.paints_[0].get();
  }

  Batch batch{{item.paint, stroke ? nullptr : shape.paints_[1].get()}, stroke ? nullptr : shape.effect_, nullptr,
              shape.blend_, clip_, static_cast<std::uint32_t>(indices_.size()), 0};
  if (batch.effect) batch.shape = &shape;

  if (shape.outline_ == Shape::Outline::mesh) {
    auto& mesh = static_cast<Mesh&>(shape);
    if (stroke) return;
    for (auto index : mesh.indices_) indices_.push_back(item.firstVertex + index);
    vertices_.resize(vertices_.size() + mesh.vertices_.size());
  } else {
    item.soft = drawlist::isTurned(view);
    if (shape.outline_ == Shape::Outline::circle) {
      const double radius = shape.width() / 2 * pixelsPerUnit_ * std::max(std::hypot(view.a, view.b), std::hypot(view.c, view.d));
      item.corners = static_cast<std::uint16_t>(std::clamp(4 * std::ceil(std::sqrt(radius)), 16.0, 256.0));
      item.soft = true;
    }
    addRings(item, (stroke ? 2 : 1) * (item.soft ? 2 : 1));
  }
  items_.push_back(item);
  place(items_.back());

  batch.indexCount = static_cast<std::uint32_t>(indices_.size()) - batch.firstIndex;
  if (!batches_.empty()) {
    Batch& last = batches_.back();
    if (last.paints[0] == batch.paints[0] && last.paints[1] == batch.paints[1] && last.shape == batch.shape &&
        last.blend == batch.blend && last.clip == batch.clip) {
      last.indexCount += batch.indexCount;
      return;
    }
  }
  batches_.push_back(batch);
}

void DrawList::addRings(const Item& item, int rings) {
  const std::uint32_t first = item.firstVertex, n = item.corners;
  if (!item.stroke)
    for (std::uint32_t i = 2; i < n; ++i) indices_.insert(indices_.end(), {first, first + i - 1, first + i});
  for (int ring = 1; ring < rings; ++ring) {
    const std::uint32_t inner = first + (ring - 1) * n, outer = inner + n;
    for (std::uint32_t i = 0, next; i < n; ++i) {
      next = (i + 1) % n;
      indices_.insert(indices_.end(), {inner + i, outer + i, outer + next, inner + i, outer + next, inner + next});
    }
  }
  vertices_.resize(vertices_.size() + rings * n);
}

void DrawList::place(Item& item) {
  item.touched = false;
  Shape& shape = *item.shape;
  if (shape.outline_ == Shape::Outline::mesh) return placeMesh(item);

  const Matrix& view = shape.toContentMatrix();
  Patch patch;
  if (shape.outline_ == Shape::Outline::patch) {
    patch = shape.patch(toPixels_ * view);
    if (patch.texture != item.paint) return rearrange();
  } else {
    patch.box = Bounds::around({}, {shape.width(), shape.height()});
    const double u = item.paint ? -shape.fillOffset_.x / item.paint->width() : 0;
    const double v = item.paint ? -shape.fillOffset_.y / item.paint->height() : 0;
    patch.u0 = static_cast<float>(u), patch.v0 = static_cast<float>(v);
    patch.u1 = static_cast<float>(u + 1 / shape.fillScale_.x), patch.v1 = static_cast<float>(v + 1 / shape.fillScale_.y);
  }
  const double width = patch.box.width(), height = patch.box.height();
  const double perX = width > 0 ? (patch.u1 - patch.u0) / width : 0, perY = height > 0 ? (patch.v1 - patch.v0) / height : 0;
  const Point centre = patch.box.centre();

  // Half a pixel in the shape's own units: soft edges run from full colour to nothing across one pixel.
  double softX = 0, softY = 0;
  if (drawlist::isTurned(view) || shape.outline_ == Shape::Outline::circle) {
    if (!item.soft) return rearrange();
    const double x = std::hypot(view.a, view.b) * pixelsPerUnit_, y = std::hypot(view.c, view.d) * pixelsPerUnit_;
    softX = x > 0 ? 0.5 / x : 0, softY = y > 0 ? 0.5 / y : 0;
  }

  Vertex* vertex = &vertices_[item.firstVertex];
  const auto ring = [&](double moreX, double moreY, std::uint32_t color) {
    const double w = std::max(0.0, width / 2 + moreX), h = std::max(0.0, height / 2 + moreY);
    const auto corner = [&](double x, double y) {
      const Point at = view.apply({centre.x + x, centre.y + y});
      *vertex++ = {static_cast<float>(at.x), static_cast<float>(at.y),
                   static_cast<float>(patch.u0 + (x + width / 2) * perX),
                   static_cast<float>(patch.v0 + (y + height / 2) * perY), color};
    };
    if (shape.outline_ != Shape::Outline::circle) {
      corner(-w, -h), corner(w, -h), corner(w, h), corner(-w, h);
      return;
    }
    for (int i = 0; i < item.corners; ++i) {
      const double angle = 2 * std::numbers::pi * i / item.corners;
      corner(w * std::cos(angle), h * std::sin(angle));
    }
  };

  const std::uint32_t color = drawlist::pack(item.stroke ? shape.strokeColor_ : shape.color_, shape.shownAlpha_);
  if (!item.stroke) {
    ring(-softX, -softY, color);
    if (item.soft) ring(softX, softY, 0);
  } else {
    const double half = shape.strokeWidth_ / 2;
    if (item.soft) ring(-half - softX, -half - softY, 0);
    ring(-half + softX, -half + softY, color);
    ring(half - softX, half - softY, color);
    if (item.soft) ring(half + softX, half + softY, 0);
  }
}

void DrawList::placeMesh(const Item& item) {
  const auto& mesh = static_cast<const Mesh&>(*item.shape);
  const Matrix& m = mesh.toContentMatrix();
  const float a = static_cast<float>(m.a), b = static_cast<float>(m.b), c = static_cast<float>(m.c),
              d = static_cast<float>(m.d), tx = static_cast<float>(m.tx), ty = static_cast<float>(m.ty);
  const float perU = static_cast<float>(1 / mesh.fillScale_.x), perV = static_cast<float>(1 / mesh.fillScale_.y);
  const float u = item.paint ? static_cast<float>(-mesh.fillOffset_.x / item.paint->width()) : 0;
  const float v = item.paint ? static_cast<float>(-mesh.fillOffset_.y / item.paint->height()) : 0;
  const std::uint32_t color = drawlist::pack(mesh.color_, mesh.shownAlpha_);
  Vertex* to = &vertices_[item.firstVertex];
  for (const Mesh::Vertex& from : mesh.vertices_)
    *to++ = {a * from.x + c * from.y + tx, b * from.x + d * from.y + ty, from.u * perU + u, from.v * perV + v, color};
}

}  // namespace engine
